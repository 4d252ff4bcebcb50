import { stripInternalThinking } from "./hiddenText";

/**
 * Where the display equations of a text are. The page labels them and the host accounts for them, so
 * both count with these functions.
 */

/** No equation is longer. It keeps a forgotten delimiter from being looked for through a whole answer. */
const LONGEST = 20_000;

/** A fence line opens or closes code. */
const FENCE = /^[^\S\n]*(`{3,}).*$/gm;
/** Ways to open an equation, after what is none: row breaks, code, formulas of a line, rows of a table. */
const OPENING =
  /\\\\|`[^`\n]+`|(?<!\$)\$(?!\$)[^$\n]+\$(?![$\d])|\\\(.+?\\\)|^[^\S\n]*\|.*$|(\$\$|\\\[|\\begin\{[A-Za-z*]+\})/gm;
const ENVIRONMENT = /\\(begin|end)\{[A-Za-z*]+\}/g;

export interface Span {
  start: number;
  end: number;
}

/**
 * The next equation that opens at or after `from` and closes before `to`. Where one opens without
 * closing, `waits` is the place: more text may still make an equation of it.
 */
export function nextEquation(
  text: string,
  from: number,
  to: number,
): { span: Span | null; waits: number | null } {
  let waits: number | null = null;
  // What comes after is not looked through: a long text may have hundreds of such stretches.
  const part = text.slice(0, to);
  OPENING.lastIndex = from;
  for (let match = OPENING.exec(part); match; match = OPENING.exec(part)) {
    if (!match[1]) continue;
    const start = match.index;
    const end = equationEnd(text, start, match[1]);
    if (end !== null && end <= to) return { span: { start, end }, waits };
    if (to - start < LONGEST) waits ??= start;
    OPENING.lastIndex = start + match[1].length;
  }
  return { span: null, waits };
}

/** Where the display equation ends that opens at `start`, or null when it stays open. */
export function equationEnd(text: string, start: number, opening: string): number | null {
  const end = opening.startsWith("\\begin")
    ? environmentEnd(text, start)
    : closingEnd(text, start + 2, opening === "$$" ? "$$" : "\\]");
  return end !== null && end - start <= LONGEST ? end : null;
}

function closingEnd(text: string, from: number, closing: string): number | null {
  const at = text.slice(from, from + LONGEST).indexOf(closing, 1);
  return at < 0 ? null : from + at + closing.length;
}

function environmentEnd(text: string, start: number): number | null {
  let depth = 0;
  const part = text.slice(start, start + LONGEST);
  for (const match of part.matchAll(ENVIRONMENT)) {
    depth += match[1] === "begin" ? 1 : -1;
    if (depth === 0) return start + match.index + match[0].length;
  }
  return null;
}

export interface Fence extends Span {
  /** How many backticks it has. */
  length: number;
}

/**
 * The next line that opens code, or closes what `opening` opened, without its line break. Shorter fences
 * inside code belong to the code.
 */
export function nextFence(text: string, from: number, opening?: Fence): Fence | null {
  FENCE.lastIndex = from;
  for (let match = FENCE.exec(text); match; match = FENCE.exec(text)) {
    const length = match[1]?.length ?? 0;
    if (!opening || length >= opening.length) {
      return { start: match.index, end: match.index + match[0].length, length };
    }
  }
  return null;
}

/** The display equations of a cleaned text outside code, in order, with their delimiters. */
export function displayEquations(text: string): string[] {
  const found: string[] = [];
  let from = 0;
  while (from < text.length) {
    const opening = nextFence(text, from);
    const to = opening?.start ?? text.length;
    for (let next = nextEquation(text, from, to).span; next; next = nextEquation(text, from, to).span) {
      found.push(text.slice(next.start, next.end));
      from = next.end;
    }
    const closing = opening && nextFence(text, opening.end, opening);
    from = closing?.end ?? text.length;
  }
  return found;
}

/** The name under which an equation is spoken of: the turn, and its place in the answer from 1. */
export function equationLabel(turn: number, number: number): string {
  return `T${turn}.${number}`;
}

/** The equations of an answer as the model wrote it, by label. */
export function labelledEquations(answer: string, turn: number): { label: string; source: string }[] {
  return displayEquations(stripInternalThinking(answer).cleanContent).map((source, index) => ({
    label: equationLabel(turn, index + 1),
    source,
  }));
}
