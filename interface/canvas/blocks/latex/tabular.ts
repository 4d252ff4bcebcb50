/*
 * Finds a table environment in LaTeX and reads it into rows of cells with their spans, a header
 * count and a caption. The body first loses its arguments and captions, is then split into rows
 * and each row into cells, with rules and size commands removed between the two splits. That order
 * matters, because the rules mark where the header ends and must be seen before they go.
 */
import { endOfEnvironment } from "../../../shared/latex";

export interface Tabular {
  rows: { text: string; span: number }[][];
  /** How many leading rows form the header. */
  headerRows: number;
  caption?: string;
}

const TABULAR_ENVIRONMENTS = [
  "tabular",
  "tabular*",
  "tabularx",
  "tabulary",
  "longtable",
  "longtabu",
  "tabu",
  "array",
];
/**
 * These take a width in braces before the column specification, so two arguments have to be
 * removed instead of one.
 */
const WITH_WIDTH = new Set(["tabular*", "tabularx", "tabulary"]);

const RULES =
  /\\(?:toprule|midrule|bottomrule|hline|addlinespace|endhead|endfoot|endlastfoot|specialrule\{[^{}]*\}\{[^{}]*\}\{[^{}]*\})(?![A-Za-z])(?:\[[^\]]*\])?|\\(?:cline|crule|cmidline|cmidrule)(?:\([^)]*\))?\{[^{}]*\}/g;
/**
 * The lookahead keeps longer commands whole: \small matches, but \smallskip does not. The flag g
 * suits replace and matchAll; with test, the shared expression would remember its position between
 * calls.
 */
export const SIZES =
  /\\(?:tiny|scriptsize|footnotesize|small|normalsize|large|Large|centering|raggedright|raggedleft)(?![A-Za-z])\s*/g;
/**
 * Allows one level of braces within the caption, as in "The {full} data"; deeper nesting does not
 * match.
 */
const CAPTION = /\\caption\s*(?:\[[^\]]*\])?\s*\{((?:[^{}]|\{[^{}]*\})*)\}(?:\s*\\label\{[^{}]*\})?/g;

export interface Environment {
  name: string;
  body: string;
  start: number;
  end: number;
}

/** The first of these environments that has an end of its own. */
export function findEnvironment(text: string, names: readonly string[]): Environment | null {
  for (const match of text.matchAll(/\\begin\{([^{}]+)\}/g)) {
    const name = match[1] ?? "";
    if (!names.includes(name)) continue;
    const end = endOfEnvironment(text, match.index, name);
    if (end === null) return null;
    // The end lies behind the closing \end{…}, whose length is therefore taken off to get the body
    // alone.
    const body = text.slice(match.index + match[0].length, end - `\\end{${name}}`.length);
    return { name, body, start: match.index, end };
  }
  return null;
}

export function captionOf(text: string): string | undefined {
  return [...text.matchAll(CAPTION)][0]?.[1]?.trim();
}

/** The rows of a LaTeX table, or null when the passage holds none. */
export function parseLatexTabular(passage: string): Tabular | null {
  const table = findTabular(passage);
  if (!table) return null;
  const body = withoutFirstHead(withoutArguments(table.body, WITH_WIDTH.has(table.name) ? 2 : 1)).replace(
    CAPTION,
    "",
  );
  const rows: Tabular["rows"] = [];
  let headerRows = 0;
  for (const segment of splitTopLevel(body, "\\\\")) {
    // A rule after a row end opens the next segment, so the rows read so far are the header. With
    // "Name \\ \midrule x \\", the second segment holds the rule while one row is stored, which
    // gives 1. Later rules change nothing, as the count is no longer 0.
    if (headerRows === 0 && rows.length > 0 && /\\(?:midrule|hline|cmidrule)/.test(segment)) {
      headerRows = rows.length;
    }
    const text = segment.replace(RULES, "").replace(SIZES, "").trim();
    // A segment with only rules in it, such as the closing \bottomrule, is no row.
    if (text !== "") rows.push(splitTopLevel(text, "&").map(readCell));
  }
  return rows.length === 0 ? null : { rows, headerRows, caption: captionOf(passage) };
}

export function findTabular(passage: string): Environment | null {
  return findEnvironment(passage, TABULAR_ENVIRONMENTS);
}

function readCell(cell: string): { text: string; span: number } {
  const [, span, text] = /^\\multicolumn\{(\d+)\}\{[^{}]*\}\{([\s\S]*)\}$/.exec(cell.trim()) ?? [];
  // A joined cell must fill the whole text between two separators. \multicolumn{2}{c}{Both} gives
  // "Both" with span 2, and a count of 0 becomes 1.
  return text === undefined ? { text: cell.trim(), span: 1 } : { text: text.trim(), span: Number(span) || 1 };
}

/** A long table may give its first page a head of its own; the general one is shown. */
function withoutFirstHead(body: string): string {
  const first = body.indexOf("\\endfirsthead");
  if (first < 0) return body;
  const head = body.indexOf("\\endhead", first);
  return (
    body.slice(0, first) + body.slice(head < 0 ? first + "\\endfirsthead".length : head + "\\endhead".length)
  );
}

/** Leaves out the width and the column specification. */
function withoutArguments(body: string, count: number): string {
  let rest = body;
  for (let taken = 0; taken < count; taken += 1) {
    // An optional argument such as [t] may stand before each one in braces.
    rest = rest.replace(/^\s*\[[^\]]*\]/, "").trimStart();
    if (!rest.startsWith("{")) break;
    let depth = 0;
    // Counts braces to find the partner of the first one, so a specification like {l@{}c} is
    // removed whole. Without a partner the text stays as it is.
    const end = [...rest].findIndex((character) => {
      depth += character === "{" ? 1 : character === "}" ? -1 : 0;
      return depth === 0;
    });
    if (end < 0) break;
    rest = rest.slice(end + 1);
  }
  return rest;
}

/** Splits outside braces and formulas; an escaped character never separates. */
function splitTopLevel(text: string, separator: "&" | "\\\\"): string[] {
  const parts: string[] = [];
  let depth = 0;
  let isMath = false;
  let from = 0;
  for (let at = 0; at < text.length; at += 1) {
    const character = text[at];
    // Must be tested before the backslash below, since the row separator itself starts with one
    // and would be skipped as an escape.
    if (depth === 0 && !isMath && text.startsWith(separator, at)) {
      parts.push(text.slice(from, at));
      // The loop adds one more, so the position moves just past the separator.
      at += separator.length - 1;
      from = at + 1;
      // A row end may carry extra spacing: the [2pt] of "\\[2pt]" belongs to neither row.
      const spacing = separator === "&" ? null : /^\s*\[[^\]]*\]/.exec(text.slice(from));
      if (spacing) {
        from += spacing[0].length;
        at = from - 1;
      }
    } else if (character === "\\") at += 1;
    else if (character === "$") isMath = !isMath;
    else if (character === "{") depth += 1;
    else if (character === "}") depth -= 1;
  }
  // The rest is always added, even when empty, so a text without separators comes back as one
  // part.
  return [...parts, text.slice(from)];
}
