/*
 * Pins down how a typed title becomes LaTeX, a file name and the first text of a new file.
 */
import { describe, expect, it } from "vitest";
import { latexTitle } from "./latexTitle";
import { fileNameFor, newFiles } from "./newDocuments";

// Backslashes are doubled by the string literals. An escape that the user typed, as in 100\% sure,
// must come through without a second one.
it.each([
  ["50% done", "50\\% done"],
  ["R&D of a_b #1", "R\\&D of a\\_b \\#1"],
  ["Costs in $", "Costs in \\$"],
  ["Decay of $e^{-x_1}$ at 5%", "Decay of $e^{-x_1}$ at 5\\%"],
  ["On \\emph{E. coli}", "On \\emph{E. coli}"],
  ["100\\% sure", "100\\% sure"],
  ["An open { brace", "An open \\{ brace"],
  ["x^2", "x\\^{}2"],
  ["C:\\", "C:\\textbackslash{}"],
  ["Überlagerung 😀", "Überlagerung 😀"],
])("the title %s stands in LaTeX as %s", (title, expected) => {
  expect(latexTitle(title)).toBe(expected);
});

describe("a new document's file", () => {
  // The last column is the whole file name, ending included.
  it.each([
    ["Paper", ".tex", "Paper.tex"],
    ["Paper.TEX", ".tex", "Paper.TEX"],
    ["fit v1.2", ".py", "fit v1.2.py"],
    ["../../etc/passwd", ".md", "-..-etc-passwd.md"],
    ["..", ".md", "Untitled.md"],
    ["a/b: c?", ".ipynb", "a-b- c-.ipynb"],
  ])("named %s ends as %s%s", (title, extension, expected) => {
    expect(fileNameFor(title, extension)).toBe(expected);
  });

  it("begins with its title", () => {
    expect(newFiles.latex.content("50% done", "50% done")).toContain("\\title{50\\% done}\n");
    // Only the listed fields are compared, but the array must have exactly two cells. The heading
    // comes from the stem, not from the title with its ending.
    expect(JSON.parse(newFiles.jupyter.content("analysis.ipynb", "analysis"))).toMatchObject({
      nbformat: 4,
      cells: [{ source: ["# analysis"] }, {}],
    });
  });
});
