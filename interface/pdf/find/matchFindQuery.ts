import type { TextItem } from "../document/text";

/** A part of a hit: the characters from `start` up to `end` of the page's text item `idx`. */
export interface FindSegment {
  idx: number;
  start: number;
  end: number;
}

/** One hit in the document; a phrase may run across lines and items. */
export interface PdfFindMatch {
  page: number;
  segs: FindSegment[];
}

type SearchedItem = Pick<TextItem, "str" | "hasEOL">;

/** Pages are searched again at every keystroke, and folded once. */
const folded = new WeakMap<readonly SearchedItem[], string>();

/** The hits of a query in the items of one page, from left to right. */
export function matchFindQuery(items: readonly SearchedItem[], query: string): FindSegment[][] {
  const wanted = foldQuery(query);
  if (wanted === "") return [];
  let text = folded.get(items);
  if (text === undefined) {
    text = fold(joined(items)).replace(/\s+/g, " ");
    folded.set(items, text);
  }
  const hits: number[] = [];
  for (let at = text.indexOf(wanted); at >= 0; at = text.indexOf(wanted, at + wanted.length)) hits.push(at);
  return hits.length === 0 ? [] : segmentsOf(items, hits, wanted.length);
}

/** A query as it is compared: case and the kind and number of blanks make no difference. */
export function foldQuery(query: string): string {
  return fold(query).replace(/\s+/g, " ").trim();
}

/**
 * Lower case that keeps every character in its place. Whole-text lower-casing does not: "İ" grows by a
 * character, and "Σ" turns into another letter at the end of a word.
 */
export function fold(text: string): string {
  return text.replaceAll("İ", "i").toLowerCase().replaceAll("ς", "σ");
}

function joined(items: readonly SearchedItem[]): string {
  return items.map((item) => (item.hasEOL ? `${item.str} ` : item.str)).join("");
}

/** Walks the page's characters once, counting as the folded text does: a run of blanks as one. */
function segmentsOf(items: readonly SearchedItem[], hits: number[], length: number): FindSegment[][] {
  const found: FindSegment[][] = hits.map(() => []);
  let hit = 0;
  let at = -1;
  let wasBlank = false;
  const step = (isBlank: boolean): void => {
    if (!(isBlank && wasBlank)) at += 1;
    wasBlank = isBlank;
    while (hit < hits.length && at >= hits[hit]! + length) hit += 1;
  };
  for (let idx = 0; idx < items.length && hit < hits.length; idx += 1) {
    const { str, hasEOL } = items[idx]!;
    for (let offset = 0; offset < str.length; offset += 1) {
      step(/\s/.test(str[offset]!));
      if (hit >= hits.length) break;
      if (at < hits[hit]!) continue;
      const segments = found[hit]!;
      const last = segments.at(-1);
      if (last?.idx === idx && last.end === offset) last.end += 1;
      else segments.push({ idx, start: offset, end: offset + 1 });
    }
    // The end of a line counts as a blank that belongs to no item.
    if (hasEOL) step(true);
  }
  return found.filter((segments) => segments.length > 0);
}
