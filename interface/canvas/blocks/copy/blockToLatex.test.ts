/*
 * Compares the LaTeX of single blocks with exact strings, so line breaks, indents and escapes are
 * part of what is promised.
 */
import { describe, expect, it } from "vitest";
import type { CanvasObject } from "../../model/objects";
import { blockToLatex } from "./blockToLatex";

describe("a block as LaTeX", () => {
  // The link shows that only the visible title is escaped, not the address. An image with just a
  // source and a table without rows both give an empty string.
  it.each([
    ["equation", { latex: " x^2 " }, "$$\nx^2\n$$"],
    ["code_cell", { code: "print(1)\n" }, "\\begin{verbatim}\nprint(1)\n\\end{verbatim}"],
    ["link", { url: "https://a.org/b_c", preview: {} }, "\\href{https://a.org/b_c}{https://a.org/b\\_c}"],
    ["paragraph", { text: " So $x$ " }, "So $x$"],
    ["image", { src: "data:," }, ""],
    ["table", { rows: [] }, ""],
    [
      "table",
      {
        rows: [
          ["A", "B"],
          ["50%", "\\"],
        ],
        colAlignments: ["left", "r"],
        caption: "C & D",
        label: "tab:a_b",
      },
      String.raw`\begin{table}[htbp]
  \centering
  \begin{tabular}{lr}
  \toprule
      A & B \\
  \midrule
      50\% & \textbackslash{} \\
  \bottomrule
  \end{tabular}
  \caption{C \& D}
  \label{tab:a_b}
\end{table}`,
    ],
  ])("%s %j", (type, content, expected) => {
    // The cast allows cases with only `type` and `content`, the two fields that the function
    // reads.
    expect(blockToLatex({ type, content } as unknown as CanvasObject)).toBe(expected);
  });
});
