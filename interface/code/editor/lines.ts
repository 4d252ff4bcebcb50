import type { EditorState, SelectionRange } from "@codemirror/state";

/** Whole lines of a text, counted from 1. */
export interface LineSpan {
  first: number;
  last: number;
}

/** The lines that a selection touches. One that ends at the very start of a line leaves that line out. */
export function selectionLineSpan({ doc }: EditorState, { from, to }: SelectionRange): LineSpan {
  const first = doc.lineAt(from).number;
  const end = doc.lineAt(to);
  return { first, last: end.number > first && end.from === to ? end.number - 1 : end.number };
}

export function textOfLines({ doc }: EditorState, { first, last }: LineSpan): string {
  return doc.sliceString(doc.line(first).from, doc.line(last).to);
}

/** Removes the indentation that all lines share, so that part of a function runs by itself. */
export function dedentLines(text: string): string {
  const lines = text.split("\n");
  const indents = lines.filter((line) => line.trim() !== "").map(indentOf);
  const shared = indents.reduce((least, indent) => Math.min(least, indent), Infinity);
  if (shared === 0 || shared === Infinity) return text;
  return lines.map((line) => line.slice(Math.min(shared, indentOf(line)))).join("\n");
}

function indentOf(line: string): number {
  return /^[ \t]*/.exec(line)![0].length;
}

/** Code from the middle of a file, moved down so that reported line numbers are the file's. */
export function atLine(line: number, code: string): string {
  return "\n".repeat(line - 1) + code;
}
