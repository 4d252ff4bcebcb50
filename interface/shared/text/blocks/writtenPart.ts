import { nextEquation, nextFence } from "../../../../bridge/rules/equations";
import { formulaOpensAt } from "../inline/lexInline";

/** A formula that stays open for longer than this was none. */
const LONGEST_WAIT = 600;
/** Environments hold whole derivations, and nobody opens one by accident. */
const ENVIRONMENT = /(?:\$\$|\\\[)?\s*\\begin\{/y;
const LONGEST_ENVIRONMENT = 4000;

/**
 * The text of a growing answer without the formula that is being written at its end: its source would
 * show for a moment and then change into the formula. `from` lies outside code and formulas.
 */
export function writtenPart(text: string, from: number): string {
  const opensAt = openFormula(text, from);
  if (opensAt === null) return text;
  ENVIRONMENT.lastIndex = opensAt;
  const longest = ENVIRONMENT.test(text) ? LONGEST_ENVIRONMENT : LONGEST_WAIT;
  return text.length - opensAt > longest ? text : text.slice(0, opensAt);
}

function openFormula(text: string, from: number): number | null {
  if (nextFence(text, from)) return null;
  for (let at = from; ;) {
    const { span, waits } = nextEquation(text, at, text.length);
    if (waits !== null) return waits;
    if (!span) break;
    at = span.end;
  }
  const line = Math.max(text.lastIndexOf("\n") + 1, from);
  const opensAt = formulaOpensAt(text.slice(line));
  return opensAt === null ? null : line + opensAt;
}
