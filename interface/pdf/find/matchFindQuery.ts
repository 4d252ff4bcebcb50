import { fold, searchableText } from "../document/searchableText";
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

/** The hits of a query in the items of one page, from left to right. Who has the page's text gives it along. */
export function matchFindQuery(
  items: readonly SearchedItem[],
  query: string,
  text = searchableText(items),
): FindSegment[][] {
  const wanted = foldQuery(query);
  if (wanted === "") return [];
  const hits: number[] = [];
  for (let at = text.indexOf(wanted); at >= 0; at = text.indexOf(wanted, at + wanted.length)) hits.push(at);
  return hits.length === 0 ? [] : segmentsOf(items, hits, wanted.length);
}

/** A query as it is compared: case and the kind and number of blanks make no difference. */
export function foldQuery(query: string): string {
  return fold(query).replace(/\s+/g, " ").trim();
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
