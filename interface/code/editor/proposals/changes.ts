/** Replaces the characters from `from` to `to` by `insert`. Lists of them are in order and never overlap. */
export interface TextChange {
  from: number;
  to: number;
  insert: string;
}

/** The characters `fromA` to `toA` of an old text became `fromB` to `toB` of the new one. */
export interface DiffRange {
  fromA: number;
  toA: number;
  fromB: number;
  toB: number;
}

export function normalizeNewlines(text: string): string {
  return text.replaceAll(/\r\n?/g, "\n");
}

/** Gives a rewritten part the same end as the part that it replaces. */
export function fitTrailingNewline(old: string, text: string): string {
  const next = normalizeNewlines(text);
  if (!old.endsWith("\n")) return next.replace(/\n+$/, "");
  return next.endsWith("\n") ? next : `${next}\n`;
}

/** `shift` is where the compared part begins in the whole text. */
export function diffToChanges(ranges: readonly DiffRange[], next: string, shift = 0): TextChange[] {
  return ranges.map(({ fromA, toA, fromB, toB }) => ({
    from: fromA + shift,
    to: toA + shift,
    insert: next.slice(fromB, toB),
  }));
}

export function applyChangesToText(text: string, changes: readonly TextChange[]): string {
  const pieces: string[] = [];
  let at = 0;
  for (const { from, to, insert } of changes) {
    if (from < at || to < from || to > text.length) {
      throw new Error(`change ${from}–${to} is out of order or outside a ${text.length}-character document`);
    }
    pieces.push(text.slice(at, from), insert);
    at = to;
  }
  return pieces.join("") + text.slice(at);
}

function growthOf({ fromA, toA, fromB, toB }: DiffRange): number {
  return toB - fromB - (toA - fromA);
}

function insertsAtSamePoint(edit: DiffRange, change: TextChange): boolean {
  return edit.fromA === edit.toA && change.from === change.to && edit.fromA === change.from;
}

/**
 * Moves proposed changes onto a text that the user has edited since. Null when an edit touches what a
 * change replaces, or inserts where it inserts.
 */
export function rebaseChanges(
  changes: readonly TextChange[],
  edits: readonly DiffRange[],
): TextChange[] | null {
  const moved: TextChange[] = [];
  let shift = 0;
  let next = 0;
  for (const change of changes) {
    for (let edit = edits[next]; edit && edit.toA <= change.from; edit = edits[next]) {
      if (insertsAtSamePoint(edit, change)) break;
      shift += growthOf(edit);
      next += 1;
    }
    const edit = edits[next];
    if (edit && (edit.fromA < change.to || insertsAtSamePoint(edit, change))) return null;
    moved.push({ ...change, from: change.from + shift, to: change.to + shift });
  }
  return moved;
}

/**
 * Where an offset of the old text stands in the new one. With `bias` 1 it stays behind what was inserted
 * there, with -1 before it.
 */
export function mapThroughDiff(offset: number, ranges: readonly DiffRange[], bias: -1 | 1): number {
  let growth = 0;
  for (const range of ranges) {
    if (range.fromA > offset) break;
    const isPassed = range.toA < offset || (range.toA === offset && (range.fromA < offset || bias > 0));
    if (!isPassed) return range.fromA + growth + (bias < 0 ? 0 : range.toB - range.fromB);
    growth += growthOf(range);
  }
  return offset + growth;
}
