/*
 * Checks the table parser, the sorting of single passages and the splitting of mixed text. One
 * table serves all three groups, whole or with prose added, so a change to it touches most of the
 * expectations below.
 */
import { describe, expect, it } from "vitest";
import { classifyLatexPassage, splitLatexText } from "./passages";
import { parseLatexTabular } from "./tabular";

/**
 * Holds the hard cases together: an ampersand in a formula, in braces and escaped, a row end with
 * spacing, a joined cell, and braces within the caption.
 */
const TABLE = String.raw`\begin{table}[h]
\centering\small
\begin{tabular}{lc}
\toprule
Name & $a & b$ \\[2pt]
\midrule
\multicolumn{2}{c}{Both \& more} \\
x\_1 & {y & z} \\
\bottomrule
\end{tabular}
\caption{The {full} data}\label{tab:a}
\end{table}`;

describe("a LaTeX table", () => {
  it("is read with its header, joined cells and caption", () => {
    expect(parseLatexTabular(TABLE)).toEqual({
      headerRows: 1,
      caption: "The {full} data",
      rows: [
        [
          { text: "Name", span: 1 },
          { text: "$a & b$", span: 1 },
        ],
        [{ text: "Both \\& more", span: 2 }],
        [
          { text: "x\\_1", span: 1 },
          { text: "{y & z}", span: 1 },
        ],
      ],
    });
  });

  it("has no header when the first rule stands above it", () => {
    // The rule comes before any row has been read, so it cannot close a header.
    expect(parseLatexTabular("\\begin{array}{l}\\hline a \\\\ b\\end{array}")).toMatchObject({
      headerRows: 0,
    });
    // The width and the column specification must both be taken off, or they would end up in the
    // first cell.
    expect(parseLatexTabular("\\begin{tabularx}{5cm}{lX} a & b \\end{tabularx}")?.rows).toHaveLength(1);
  });
});

describe("a text that is not all Markdown", () => {
  it.each([
    ["a table", TABLE, "table"],
    ["a table with more beside it", TABLE.replace("\\end{table}", "And prose.\n\\end{table}"), "source"],
    ["a diagram", "\\begin{center}\\begin{tikzcd} A \\end{tikzcd}\\caption{Maps}\\end{center}", "figure"],
    ["anything else", "\\begin{minipage}{3cm} a \\end{minipage}", "source"],
  ])("shows %s as what it is", (_name, passage, kind) => {
    expect(classifyLatexPassage(passage).kind).toBe(kind);
  });

  it("keeps the prose around it readable", () => {
    const pieces = splitLatexText(`An \\emph{early} word.\n${TABLE}\nAfter $x$.`);
    // The formula in the last sentence stays within its prose and makes no piece of its own.
    expect(pieces.map((piece) => piece.kind)).toEqual(["markdown", "table", "markdown"]);
    expect(pieces[0]).toMatchObject({ text: "An *early* word.\n" });
  });
});
