/*
 * Turns blocks into LaTeX, first by their type and otherwise by whatever text or LaTeX they hold.
 * An empty string means that a block has nothing to give, and joining several blocks relies on
 * that to skip it. Link titles, table cells and captions are escaped, while equations, paragraphs,
 * code and labels go through as written.
 */
import { escapeLatexText } from "../../../shared/latex";
import type { CanvasObject } from "../../model/objects";
import type { LinkContent } from "../link/webAddress";
import { alignmentOf, columnCount, hasHeaderRow, type TableContent } from "../table/tableContent";

/** Blocks as LaTeX source, in the order in which they are read. Those without any are left out. */
export function blocksToLatex(blocks: CanvasObject[]): string {
  // Sorts a copy, so the caller's array keeps its order. Blocks go from top to bottom, and from
  // left to right where `y` is exactly equal.
  return blocks
    .toSorted((a, b) => a.y - b.y || a.x - b.x)
    .map(blockToLatex)
    .filter(Boolean)
    .join("\n\n");
}

/** A block as LaTeX source for the clipboard; empty when it has none. */
export function blockToLatex({ type, content }: CanvasObject): string {
  const { latex, text, code, url } = content as Partial<Record<string, unknown>>;
  if (type === "equation" && isFilled(latex)) return `$$\n${latex.trim()}\n$$`;
  if (type === "code_cell" && isFilled(code)) return `\\begin{verbatim}\n${code.trim()}\n\\end{verbatim}`;
  if (type === "link" && isFilled(url)) {
    // `||` lets an empty title give way to the address as well.
    const title = (content as LinkContent).preview?.title || url;
    return `\\href{${url.trim()}}{${escapeLatexText(title.trim())}}`;
  }
  if (type === "table") return tableToLatex(content);
  // Reached by types without a rule above and by those whose own field is empty. Text comes before
  // LaTeX if both are there.
  if (isFilled(text)) return text.trim();
  return isFilled(latex) ? latex.trim() : "";
}

function isFilled(value: unknown): value is string {
  return typeof value === "string" && value !== "";
}

function tableToLatex(table: TableContent): string {
  const rows = table.rows ?? [];
  if (rows.length === 0) return "";
  // The first letter is what `tabular` expects: "left" gives "l", and "r" stays "r".
  const columns = Array.from({ length: columnCount(table) }, (_, column) => alignmentOf(table, column)[0]);
  // The four backslashes come out as two, LaTeX's end of a row.
  const lines = rows.map((row) => `    ${row.map((cell) => escapeLatexText(cell.trim())).join(" & ")} \\\\`);
  const body = ["\\toprule", ...lines, "\\bottomrule"];
  // Position 2 is just after the top rule and the first row, so the line falls under the header.
  if (hasHeaderRow(table)) body.splice(2, 0, "\\midrule");
  return [
    "\\begin{table}[htbp]",
    "  \\centering",
    `  \\begin{tabular}{${columns.join("")}}`,
    ...body.map((line) => `  ${line}`),
    "  \\end{tabular}",
    ...(table.caption ? [`  \\caption{${escapeLatexText(table.caption)}}`] : []),
    ...(table.label ? [`  \\label{${table.label}}`] : []),
    "\\end{table}",
  ].join("\n");
}
