/*
 * Checks the text changes made around the Markdown lexer: joining lines, turning section commands
 * into headings and labelling references.
 */
import { describe, expect, it } from "vitest";
import { protectMathSpans } from "../../../shared/latex";
import { joinSoftBreaks, sectionCommandsToHeadings, splitReferences } from "./prose";

/**
 * Builds the marker that a protected formula leaves in the text: its index between two null
 * characters.
 */
const marker = (index: number): string => `\u0000${index}\u0000`;

describe("text from a LaTeX document", () => {
  it.each([
    ["one sentence\n  on two lines", "one sentence on two lines"],
    ["a break\\\\\nkept", "a break\\\\\nkept"],
    ["- a list\n- stays", "- a list\n- stays"],
    ["so\n$$x$$\nthen", `so\n${marker(0)}\nthen`],
    ["with $x$\n$y$ inline", `with ${marker(0)} ${marker(1)} inline`],
    ["two\n\nparagraphs", "two\n\nparagraphs"],
  ])("joins only what an editor broke: %j", (source, expected) => {
    // Text and spans must come from the same call, since joinSoftBreaks looks up each marker's
    // kind by index: $$x$$ keeps its line, $y$ is joined.
    const { text, spans } = protectMathSpans(source);
    expect(joinSoftBreaks(text, spans)).toBe(expected);
  });

  it("shows a line that is a section command as a heading", () => {
    expect(sectionCommandsToHeadings("\\section*{Results}\nsee \\section{x}")).toBe(
      "### Results\nsee \\section{x}",
    );
  });

  it("shows references and citations by their keys", () => {
    // The optional "[p. 3]" is dropped from the label; angle brackets below mark the parts that
    // carry a command.
    const parts = splitReferences("By \\eqref{eq:a}, \\citep[p. 3]{smith, jones} and \\cref{s}.");
    expect(parts.map((part) => (part.command ? `<${part.text}>` : part.text)).join("")).toBe(
      "By <(eq:a)>, <[smith, jones]> and <s>.",
    );
  });
});
