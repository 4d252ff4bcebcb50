/*
 * Splits LaTeX lines into environments and the prose between them, and turns each block into
 * Markdown by its kind. Lists and quotes send their contents through the same steps again, with
 * `depth` counting the lists around them. A NotMarkdown thrown at any depth gives up the whole
 * text, not just the block: the entry point catches it and returns the source marked as LaTeX.
 * Formulas pass through unchanged, either as blocks of their own or set aside while the prose
 * around them is converted.
 */
import { escapeLatexText, unescapeLatexText } from "./escape";
import { convertInlineCommands } from "./inlineCommands";
import { protectMathSpans, restoreMathSpans } from "./mathSpans";
import { parseSimpleTable } from "./simpleTable";

export interface InvertedLatex {
  text: string;
  /** Set when the text is the source unchanged, to be shown as LaTeX. */
  format?: "latex";
}

const MATH_ENVIRONMENTS: ReadonlySet<string> = new Set(
  (
    "equation displaymath align alignat flalign gather multline eqnarray split aligned gathered alignedat " +
    "cases dcases array matrix pmatrix bmatrix Bmatrix vmatrix Vmatrix smallmatrix subequations"
  ).split(" "),
);

/**
 * From the outermost level inwards; the difference between two positions gives the depth of a
 * heading.
 */
const LEVELS = ["part", "chapter", "section", "subsection", "subsubsection"];

/** Something that Markdown cannot say, so the whole text stays LaTeX. */
class NotMarkdown extends Error {}

/**
 * Turns LaTeX back into the Markdown that it could have come from. `cellLevel` is the sectioning level of
 * the notebook section that the text belongs to.
 */
export function invertLatexToMarkdown(text: string, { cellLevel = "section" } = {}): InvertedLatex {
  if (text.trim() === "") return { text };
  // An unknown level counts as section.
  const level = LEVELS.includes(cellLevel) ? LEVELS.indexOf(cellLevel) : LEVELS.indexOf("section");
  try {
    return { text: invertBlocks(text.split("\n"), level, 0) };
  } catch (error) {
    // NotMarkdown is an expected outcome and stays silent. Other errors are logged, but end in the
    // same way, with the source kept.
    if (!(error instanceof NotMarkdown)) {
      console.warn(`[MdTex] a region could not be inverted (${String(error)}); shown as source.`);
    }
    return { text, format: "latex" };
  }
}

interface Block {
  /** Null for ordinary lines. */
  environment: string | null;
  lines: string[];
}

function splitEnvironmentBlocks(lines: string[]): Block[] {
  const blocks: Block[] = [];
  for (let at = 0; at < lines.length; at += 1) {
    const line = lines[at] ?? "";
    const name = /^[ \t]*\\begin\{([A-Za-z]+\*?)\}/.exec(line)?.[1];
    // Gives -1 for an environment that is not closed; its lines are then treated as prose.
    const end = name === undefined ? -1 : closingLine(lines, at, name);
    if (name !== undefined && end >= 0) {
      blocks.push({ environment: name, lines: lines.slice(at, end + 1) });
      at = end;
      continue;
    }
    const last = blocks.at(-1);
    // Neighbouring prose lines share a block, so that a formula running over several lines reaches
    // invertProse in one piece.
    if (last?.environment === null) last.lines.push(line);
    else blocks.push({ environment: null, lines: [line] });
  }
  return blocks;
}

/**
 * The line on which the environment opened at `from` closes, or -1. Splitting at a tag gives one
 * piece more than there are tags, so the difference of the lengths is openings less closings. An
 * inner environment of the same name raises the depth to 2, and its \end brings it back to 1, not
 * 0. A line that both opens and closes is its own closing line.
 */
function closingLine(lines: string[], from: number, name: string): number {
  let depth = 0;
  return lines.findIndex((line, index) => {
    if (index < from) return false;
    depth += line.split(`\\begin{${name}}`).length - line.split(`\\end{${name}}`).length;
    return depth === 0;
  });
}

function invertBlocks(lines: string[], level: number, depth: number): string {
  return splitEnvironmentBlocks(lines)
    .map((block) => invertBlock(block, level, depth))
    .join("\n");
}

function invertBlock({ environment, lines }: Block, level: number, depth: number): string {
  const text = lines.join("\n");
  if (environment === null) return invertProse(text, level);
  // `align*` is handled as `align`.
  const name = environment.replace(/\*$/, "");
  if (MATH_ENVIRONMENTS.has(name)) return text;
  if (name === "itemize" || name === "enumerate") return invertList(lines, name, level, depth);
  if (name === "quote" || name === "quotation") return invertQuote(lines, level, depth);
  if (name === "figure") return invertFigure(text);
  if (name === "table") return invertTable(text);
  // Also reached by a tabular that has no table around it.
  throw new NotMarkdown(environment);
}

function invertProse(source: string, level: number): string {
  // A formula of several lines becomes a single marker here, so the split into lines cannot cut
  // it.
  const { text, spans } = protectMathSpans(source);
  const lines = text.split("\n").map((line) => {
    const [, command = "", title = ""] =
      /^\\(part|chapter|section|subsection|subsubsection)\{([^{}]*)\}[ \t]*$/.exec(line) ?? [];
    if (command === "") return convertInlineCommands(line);
    const depth = LEVELS.indexOf(command) - level;
    // In a `section` cell, \subsection becomes `#` and \subsubsection `##`. A heading at the
    // cell's own level or above stays LaTeX.
    return depth === 1 || depth === 2 ? `${"#".repeat(depth)} ${convertInlineCommands(title)}` : line;
  });
  return restoreMathSpans(lines.join("\n"), spans);
}

function withoutBlankEnds(lines: string[]): string[] {
  const start = lines.findIndex((line) => line.trim() !== "");
  return start < 0 ? [] : lines.slice(start, lines.findLastIndex((line) => line.trim() !== "") + 1);
}

function invertList(lines: string[], name: string, level: number, depth: number): string {
  let first = 1;
  let nesting = 0;
  const items: { head: string; body: string[] }[] = [];
  for (const line of lines.slice(1, -1)) {
    const start = /^[ \t]*\\setcounter\{enumi\}\{(\d+)\}[ \t]*$/.exec(line)?.[1];
    if (nesting === 0 && items.length === 0 && start !== undefined) {
      // The counter holds the number before the first item: {4} makes the list start at 5.
      first = Number(start) + 1;
      continue;
    }
    // An \item inside an inner environment is not one of this list. It goes to the body of the
    // present item and is read when that body is inverted.
    const head = nesting === 0 ? /^[ \t]*\\item(?![A-Za-z])[ \t]?(.*)$/.exec(line)?.[1] : undefined;
    if (head !== undefined) items.push({ head, body: [] });
    else if (items.length > 0) items.at(-1)?.body.push(line);
    else if (line.trim() !== "") throw new NotMarkdown("text before the first item");
    // Counted after the line has been placed, so the inner \begin and \end lines themselves land
    // in the body too.
    nesting += line.split("\\begin{").length - line.split("\\end{").length;
  }
  if (items.length === 0) throw new NotMarkdown("a list without items");

  const indent = "  ".repeat(depth);
  const inverted = items.flatMap(({ head, body }, index) => {
    const marker = name === "enumerate" ? `${first + index}. ` : "- ";
    const line = `${indent}${marker}${invertProse(head, level)}`.replace(/[ \t]+$/, "");
    const rest = withoutBlankEnds(body);
    if (rest.length === 0) return [line];
    const inner = invertBlocks(rest, level, depth + 1).split("\n");
    // Lines of an inner list already carry their indent and are left alone; other lines that start
    // at the margin are moved under the item. At depth 0, `more` becomes `  more`, while `  - b`
    // stays.
    return [line, ...inner.map((text) => (/^\S/.test(text) ? `${indent}  ${text}` : text))];
  });
  return inverted.join("\n");
}

function invertQuote(lines: string[], level: number, depth: number): string {
  // A blank line inside becomes a bare `>` below, which keeps the quote in one piece.
  return invertBlocks(withoutBlankEnds(lines.slice(1, -1)), level, depth)
    .split("\n")
    .map((line) => (line.trim() === "" ? ">" : `> ${line}`))
    .join("\n");
}

function invertFigure(text: string): string {
  const pictures = [...text.matchAll(/\\includegraphics\s*(?:\[[^\]]*\])?\s*\{([^{}]+)\}/g)];
  const path = pictures[0]?.[1]?.trim() ?? "";
  // Brackets, parentheses or spaces in the path would break the Markdown image.
  if (pictures.length !== 1 || path === "" || /[[\]()\s]/.test(path)) throw new NotMarkdown("figure");
  const caption = /\\caption\s*\{((?:[^{}]|\{[^{}]*\})*)\}/.exec(text)?.[1]?.trim() ?? "";
  const alternative = unescapeLatexText(caption);
  // The caption must come back exactly when it is escaped again; otherwise the figure could not be
  // restored from its Markdown.
  if (escapeLatexText(alternative) !== caption || /[[\]\n]/.test(alternative))
    throw new NotMarkdown("caption");
  const label = /\\label\{([^{}]*)\}/.exec(text)?.[1]?.trim() ?? "";
  return `![${alternative}](${path})${label && `\n\\label{${label}}`}`;
}

const SEPARATORS = { center: ":---:", right: "---:", left: "---" };

function invertTable(text: string): string {
  const table = parseSimpleTable(text);
  // A Markdown table needs a header row and has no place for a caption, a label or a size, so any
  // of these keeps the text LaTeX.
  if (!table?.header || table.caption || table.label || table.hasSizing) throw new NotMarkdown("table");
  const rows = [table.header, ...table.rows];
  if (rows.flat().some((cell) => /[|\n]/.test(cell))) throw new NotMarkdown("cell");
  // Goes in as the second row below: columns left and right give `| --- | ---: |` under the
  // header.
  const separator = table.alignments.map((alignment) => SEPARATORS[alignment]);
  return rows
    .toSpliced(1, 0, separator)
    .map((row) => `| ${row.join(" | ")} |`)
    .join("\n");
}
