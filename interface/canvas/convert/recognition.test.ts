/*
 * Feeds recognition results through recognitionToMarkdown and compares the exact Markdown: plain
 * formulas, empty or absent data, and a mixed page with notes and blocks.
 */
import { describe, expect, it } from "vitest";
import { recognitionToMarkdown } from "./recognition";

describe("what a model has read", () => {
  it.each([
    [{ latex: " x^2 ", isMixed: false }, "$$\nx^2\n$$"],
    [{ latex: "" }, ""],
    [undefined, ""],
    [
      {
        latex: "…",
        isMixed: true,
        semanticBlocks: [
          { type: "heading", text: "Heat", level: 3 },
          { type: "heading", text: " " },
          { type: "text", text: " So " },
          { type: "equation", latex: "a" },
        ],
        directives: [{ text: "plot it" }, { text: " " }, { text: "check" }],
      },
      "> **ink note:** plot it\n> **ink note:** check\n\n### Heat\n\nSo\n\n$$\na\n$$",
    ],
  ])("%j", (data, expected) => {
    // Undefined is passed on as it is; other rows get an empty engine, which the type asks for and
    // the result does not depend on.
    expect(recognitionToMarkdown(data && { engine: "", ...data })).toBe(expected);
  });
});
