/*
 * Checks which tokens `lexInline` makes of a line. `outline` flattens each token tree to one
 * string, so that a case is just a pair of texts. The cases set formulas against prices, code,
 * emphasis, references, paths and tags, and a separate test reads one very long line.
 */
import { describe, expect, it } from "vitest";
import { lexInline } from "./lexInline";

/** Tokens as short texts: "formula:x", "strong(text: a, formula: b)". */
function outline(tokens: readonly object[]): string {
  return (tokens as Record<string, unknown>[])
    .map((token) => {
      // An empty list of children adds no parentheses, as for a picture.
      const inner =
        Array.isArray(token.tokens) && token.tokens.length > 0 ? `(${outline(token.tokens)})` : "";
      // TeX or target comes first. Otherwise a token with children shows them in place of its own
      // text, and one without text, such as `br`, shows its raw form.
      const text = token.tex ?? token.target ?? (inner ? "" : (token.text ?? token.raw));
      return `${String(token.type)}${text === "" ? "" : `:${String(text)}`}${inner}`;
    })
    .join(" ");
}

describe("lexInline", () => {
  it.each([
    ["a $x$ b \\(y\\)", "text:a  formula:x text: b  formula:y"],
    ["$,\\alpha.$.", "formula:\\alpha text:."],
    ["**energy $a*b$ of** it", "strong(text:energy  formula:a*b text: of) text: it"],
    ["from $5 to $10, as `$HOME and $x` says", "text:from $5 to $10, as  codespan:$HOME and $x text: says"],
    ["snake_case_name and __init__", "text:snake_case_name and __init__"],
    ["5 * 3 * 2", "text:5 * 3 * 2"],
    ["\\begin{align}a&=b\\end{align}", "formula:\\begin{align}a&=b\\end{align}"],
    ["$$\\begin{align}a&=b\\end{align}$$", "mended(formula:\\begin{align}a&=b\\end{align})"],
    ["$$x = 2 conservation$$", "mended(formula:x = 2 text: conservation)"],
    ["![](file:///a/b c.png)", "reference:file:///a/b c.png"],
    ["[see *it*](https://a.org/b_(c))", "reference:https://a.org/b_(c)(text:see  em(text:it))"],
    ["in (C:\\data\\run_1.csv)", "text:in ( path:C:\\data\\run_1.csv text:)"],
    ["<img src=x onerror=run()><br>b", "text:<img src=x onerror=run()> br:<br> text:b"],
    ["a lone $$ or \\[ stays", "text:a lone $$ or  escape:[ text: stays"],
  ])("%s", (text, expected) => {
    expect(outline(lexInline(text))).toBe(expected);
  });

  it("reads a line of a megabyte, as files made by programs have them", () => {
    // The 70,000 repeats of 14 characters make 980,000. Tags other than `br` are not read, so
    // everything before the formula joins into one text token.
    const tokens = lexInline(`${"<b>[1, 2]</b> ".repeat(70_000)}$x$`);
    expect(tokens.map((token) => token.type)).toEqual(["text", "formula"]);
  });
});
