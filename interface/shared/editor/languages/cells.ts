import type { CellStyle } from "./registry";

/** One code cell of a text. Lines and cells count from 1. */
export interface CellRange {
  from: number;
  /** After the cell's last character; its line break does not belong to it. */
  to: number;
  startLine: number;
  endLine: number;
  index: number;
  /** What follows the marker; empty for code above the first one. */
  title: string;
}

const MARKERS: Record<CellStyle, RegExp> = {
  hash: /^\s*#\s*%%/,
  percent: /^\s*%%/,
  slash: /^\s*\/\/\s*%%/,
};

export function isCellMarkerLine(line: string, style: CellStyle | undefined): boolean {
  return style !== undefined && MARKERS[style].test(line);
}

export function hasCells(text: string, style: CellStyle | undefined): boolean {
  return style !== undefined && text.split("\n").some((line) => MARKERS[style].test(line));
}

/** A text without markers is one cell. Blank lines above the first marker belong to none. */
export function splitIntoCells(text: string, style: CellStyle | undefined): CellRange[] {
  const lines = text.split("\n");
  const starts = lines.flatMap((line, index) => (isCellMarkerLine(line, style) ? [index] : []));
  const first = starts[0] ?? 0;
  if (starts.length === 0 || lines.slice(0, first).some((line) => line.trim() !== "")) starts.unshift(0);

  const cells: CellRange[] = [];
  let offset = 0;
  let line = 0;
  starts.forEach((start, index) => {
    for (; line < start; line += 1) offset += lines[line]!.length + 1;
    const from = offset;
    const end = starts[index + 1] ?? lines.length;
    for (; line < end; line += 1) offset += lines[line]!.length + 1;
    const head = lines[start]!;
    cells.push({
      from,
      to: Math.min(offset - 1, text.length),
      startLine: start + 1,
      endLine: end,
      index: index + 1,
      title: isCellMarkerLine(head, style) ? head.replace(MARKERS[style!], "").trim() : "",
    });
  });
  return cells;
}

export function cellAtOffset(text: string, offset: number, style: CellStyle | undefined): CellRange {
  const cells = splitIntoCells(text, style);
  return cells.find((cell) => cell.to >= offset) ?? cells.at(-1)!;
}
