/*
 * Parses the LaTeX of one table into header, rows and alignments, or gives null as soon as it
 * meets something that it does not take for simple. The tabular and the caption are found first
 * and cut out, and what is left around them may be nothing but layout. The body is then divided at
 * its rule into rows and cells, whose text goes through the same conversion as the caption. Sizing
 * does not lead to null; it is reported, so that the caller can decide.
 */
import { convertInlineCommands } from "./inlineCommands";
import { protectMathSpans, restoreMathSpans } from "./mathSpans";

export type ColumnAlignment = "left" | "center" | "right";

/** A LaTeX table that says no more than a Markdown one can, apart from what is listed beside it. */
export interface SimpleTable {
  /** Null when the table does not mark exactly one header row. */
  header: string[] | null;
  /**
   * Each row is as long as `alignments`; cells missing at its end are empty strings.
   */
  rows: string[][];
  alignments: ColumnAlignment[];
  caption: string;
  label: string;
  /** It asks for a size or a distance that Markdown cannot keep. */
  hasSizing: boolean;
}

/**
 * Takes one level of inner braces, so that `{l@{ }r}` matches as a whole.
 */
const BRACES = String.raw`\{((?:[^{}]|\{[^{}]*\})*)\}`;
const TABULAR = new RegExp(
  String.raw`\\begin\{tabular\}\s*(?:\[[^\]]*\])?\s*${BRACES}([\s\S]*?)\\end\{tabular\}`,
);
const SIZING =
  /\\vspace\*?\{[^{}]*\}|\\(?:tiny|scriptsize|footnotesize|small|normalsize|large|Large)(?![A-Za-z])/g;

/** Null for whatever is not as simple as that. */
export function parseSimpleTable(source: string): SimpleTable | null {
  // The anchored patterns in readSurroundings need this trim to find the table's own \begin and
  // \end.
  const text = source.trim();
  if (text === "" || /\\(?:multicolumn|multirow|resizebox)(?![A-Za-z])/.test(text)) return null;
  const tabular = TABULAR.exec(text);
  const [whole, columns = "", body = ""] = tabular ?? [];
  // TABULAR stops at the first \end{tabular}, so an inner tabular would cut the body short. Its
  // \begin is still in the body and is caught here.
  if (!tabular || whole === undefined || /\\(?:begin|end)\{/.test(body)) return null;
  const alignments = readAlignments(columns);
  if (!alignments) return null;

  const start = tabular.index;
  const end = start + whole.length;
  const caption = findCommandArgument(text, "caption");
  if (caption && caption.start < end && caption.end > start) return null;
  const around = readSurroundings(text, [{ start, end }, ...(caption ? [caption] : [])]);
  if (!around) return null;

  const parts = body.split(/\\midrule(?![A-Za-z])/);
  if (parts.length > 2) return null;
  const headers = parts.length === 2 ? readRows(parts[0] ?? "") : [];
  const rows = readRows(parts.at(-1) ?? "");
  const all = [...headers, ...rows];
  if (all.length === 0 || all.some((row) => row.length > alignments.length)) return null;
  const filled = (row: string[]): string[] => alignments.map((_, column) => row[column] ?? "");
  const [header] = headers;
  // With `a & b \\ \midrule 1 & 2 \\` the header is [a, b] and one row is left. With two rows
  // above the rule there is no single header, so all three become ordinary rows.
  const isMarked = header !== undefined && headers.length === 1;
  return {
    header: isMarked ? filled(header) : null,
    rows: (isMarked ? rows : all).map(filled),
    alignments,
    caption: caption ? cellTextToMarkdown(caption.argument) : "",
    label: /\\label\{([^{}]*)\}/.exec(text)?.[1]?.trim() ?? "",
    hasSizing: around.hasSizing,
  };
}

function readAlignments(columns: string): ColumnAlignment[] | null {
  if (/[mb]\{|[<>*]\{/.test(columns)) return null;
  // `|l|c@{ }r|` becomes `lcr`: left, center, right. Braces that are still there fail the next
  // test.
  const letters = columns.replace(/@\{(?:[^{}]|\{[^{}]*\})*\}/g, "").replace(/[|\s]/g, "");
  if (!/^[lcrxp]+$/i.test(letters)) return null;
  return [...letters.toLowerCase()].map((letter) =>
    letter === "c" ? "center" : letter === "r" ? "right" : "left",
  );
}

/** What stands beside the tabular and the caption; null when that is more than layout. */
function readSurroundings(
  text: string,
  known: { start: number; end: number }[],
): { hasSizing: boolean } | null {
  let rest = "";
  let from = 0;
  // The caption may stand before or after the tabular, so the cuts are sorted by position first.
  for (const { start, end } of known.toSorted((a, b) => a.start - b.start)) {
    rest += text.slice(from, start);
    from = end;
  }
  rest = (rest + text.slice(from))
    .replace(/^\\begin\{table\}(?:\[[^\]]*\])?/, "")
    .replace(/\\end\{table\}$/, "")
    .replace(/(?<!\\)%.*$/gm, "")
    .replace(/\\centering(?![A-Za-z])|\\label\{[^{}]*\}/g, "");
  const bare = rest.replace(SIZING, "");
  return bare.trim() === "" ? { hasSizing: bare !== rest } : null;
}

function readRows(part: string): string[][] {
  // Rules go before the split: a \bottomrule after the last `\\` then leaves a blank piece, which
  // the filter drops, not a row of its own.
  return part
    .replace(/\\(?:toprule|bottomrule|midrule|hline)(?![A-Za-z])/g, "")
    .split(/\\\\(?:\s*\[[^\]]*\])?/)
    .filter((row) => row.trim() !== "")
    .map((row) =>
      row
        .trim()
        .split(/(?<!\\)&/)
        .map(cellTextToMarkdown),
    );
}

function cellTextToMarkdown(cell: string): string {
  // Formulas are set aside first, so that the replacements below cannot change a command inside
  // them.
  const { text, spans } = protectMathSpans(cell.trim());
  const plain = convertInlineCommands(text)
    .replace(/\\([&%#_])/g, "$1")
    .replaceAll("\\textasciicircum{}", "^")
    .replaceAll("\\textbackslash{}", "\\");
  return restoreMathSpans(plain, spans).trim();
}

/** The first use of a command with its brace argument, inner braces included. */
export function findCommandArgument(
  text: string,
  name: string,
): { start: number; end: number; argument: string } | null {
  const command = new RegExp(String.raw`\\${name}\s*(?:\[[^\]]*\])?\s*\{`).exec(text);
  if (!command) return null;
  const from = command.index + command[0].length;
  let depth = 1;
  for (let at = from; at < text.length; at += 1) {
    // Skips the character after a backslash, so that `\{` and `\}` do not count as braces.
    if (text[at] === "\\") at += 1;
    else if (text[at] === "{") depth += 1;
    else if (text[at] === "}") depth -= 1;
    if (depth === 0) return { start: command.index, end: at + 1, argument: text.slice(from, at) };
  }
  return null;
}
