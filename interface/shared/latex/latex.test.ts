/*
 * Pins which LaTeX is turned into Markdown and which is handed back untouched, and how formulas
 * are split from a text, replaced by markers and found again. The small builders make a figure or
 * table that converts, and the refusals mostly change one thing about it.
 */
import { describe, expect, it } from "vitest";
import {
  invertLatexToMarkdown,
  protectMathSpans,
  splitMathSegments,
  splitProtectedText,
  unwrapMathSpan,
} from ".";

const lines = (...text: string[]): string => text.join("\n");
const figure = (caption: string, path = "figs/plot.png"): string =>
  lines(
    "\\begin{figure}",
    `\\includegraphics[width=5cm]{${path}}`,
    `\\caption{${caption}}`,
    "\\label{fig:a}",
    "\\end{figure}",
  );
/**
 * What is passed as "more" lands between \centering and the tabular. Left out, it leaves an empty
 * line there, which the conversion has to accept.
 */
const table = (columns: string, body: string, more = ""): string =>
  lines(
    "\\begin{table}[h]",
    "\\centering",
    more,
    `\\begin{tabular}{${columns}}`,
    body,
    "\\end{tabular}",
    "\\end{table}",
  );
/**
 * Three columns, with a last row of two cells that is filled up with an empty one. Under the
 * columns "ll" the same body has a cell too many.
 */
const BODY = String.raw`\toprule Name & Value & Unit \\ \midrule Mass & $m$ & kg \\ Speed & 3\% \\ \bottomrule`;

describe("LaTeX that Markdown can say", () => {
  // Some results follow from a rule. "x^2" would be escaped as a command on the way back, so its
  // \texttt stays. A counter set to 2 makes the next item number 3. \section is kept, and
  // \subsection becomes the first heading level.
  it.each([
    ["emphasis", String.raw`\emph{a} and \textbf{b}, \texttt{a\_b}`, "*a* and **b**, `a_b`"],
    ["typewriter text that would not come back", String.raw`\texttt{x^2}`, String.raw`\texttt{x^2}`],
    [
      "headings below the section",
      "\\section{A}\n\\subsection{B $x$}\n\\subsubsection{C}",
      "\\section{A}\n# B $x$\n## C",
    ],
    [
      "lists in lists",
      lines(
        "\\begin{itemize}",
        "\\item A",
        "\\begin{enumerate}",
        "\\item A1",
        "\\item A2",
        "\\end{enumerate}",
        "\\item B",
        "  more",
        "\\end{itemize}",
      ),
      lines("- A", "  1. A1", "  2. A2", "- B", "  more"),
    ],
    [
      "a list that goes on",
      lines("\\begin{enumerate}", "\\setcounter{enumi}{2}", "\\item C", "\\end{enumerate}"),
      "3. C",
    ],
    ["a quote", lines("\\begin{quote}", "One", "", "Two", "\\end{quote}"), "> One\n>\n> Two"],
    ["a figure", figure("The 50\\% curve"), "![The 50% curve](figs/plot.png)\n\\label{fig:a}"],
    [
      "a table",
      table("l|c r", BODY),
      lines("| Name | Value | Unit |", "| --- | :---: | ---: |", "| Mass | $m$ | kg |", "| Speed | 3% |  |"),
    ],
    [
      "formulas as they are",
      "\\begin{align*}\na &= b\n\\end{align*}\n% a note",
      "\\begin{align*}\na &= b\n\\end{align*}\n% a note",
    ],
    ["a list without its end", "\\begin{itemize}\n\\item A", "\\begin{itemize}\n\\item A"],
  ])("%s", (_name, source, expected) => {
    // toEqual passes over undefined properties, so this also shows that no format is set when the
    // text became Markdown.
    expect(invertLatexToMarkdown(source)).toEqual({ text: expected });
  });

  it.each([
    ["a drawing", "\\begin{tikzpicture}\n\\draw (0,0);\n\\end{tikzpicture}"],
    ["a formula in a caption", figure("The $y$ axis")],
    ["a path with a blank", figure("A", "my plot.png")],
    ["a table with a size", table("lll", BODY, "\\small")],
    ["a table with too many cells", table("ll", BODY)],
    ["a table without a header", table("ll", "a & b \\\\")],
  ])("but not %s, which stays as it is", (_name, source) => {
    // The format marks text that is still LaTeX, returned character for character.
    expect(invertLatexToMarkdown(source)).toEqual({ text: source, format: "latex" });
  });
});

describe("formulas in a text", () => {
  it("are found with ties, inner environments and all delimiters", () => {
    const text = String.raw`a $x$ b $$y$$ c \(z\) d~e \[w\] f \begin{a}\begin{a}q\end{a}\end{a} g`;
    const segments = splitMathSegments(text);
    // Formulas stand at the odd positions and the text between them at the even ones. A tie counts
    // as a formula here.
    expect(segments.filter((_, index) => index % 2 === 1)).toEqual([
      "$x$",
      "$$y$$",
      "\\(z\\)",
      "~",
      "\\[w\\]",
      "\\begin{a}\\begin{a}q\\end{a}\\end{a}",
    ]);
    // Nothing may be lost or altered by the split.
    expect(segments.join("")).toBe(text);
  });

  // Doubled or leading ties, a lone or escaped dollar, an environment without its end and a pair
  // of dollars across an empty line each leave the text in one piece.
  it.each(["a~~b", "~a", "costs $5", String.raw`costs \$5 or \$6`, "\\begin{a} x", "a $x\n\ny$ b"])(
    "are not seen in %j",
    (text) => expect(splitMathSegments(text)).toEqual([text]),
  );

  it("come back from their markers", () => {
    // A LaTeX comment is protected like a formula, but its line break stays in the text.
    const { text, spans } = protectMathSpans("a $x$ b\n% c\nd");
    expect(spans).toEqual(["$x$", "% c"]);
    expect(splitProtectedText(text, spans).map((part) => part.value)).toEqual([
      "a ",
      "$x$",
      " b\n",
      "% c",
      "\nd",
    ]);
    // Blanks inside the delimiters go too. A single "$" is no pair and stays as it is.
    expect(["$$ x $$", "\\[x\\]", "\\(x\\)", "$x$", "$"].map(unwrapMathSpan)).toEqual([
      "x",
      "x",
      "x",
      "x",
      "$",
    ]);
  });
});
