import type { PdfDocumentIndex } from "../document/documentIndex";
import { foldQuery, matchFindQuery, type PdfFindMatch } from "./matchFindQuery";

interface Search {
  index: Pick<PdfDocumentIndex, "knownText" | "pageText">;
  pageCount: number;
  query: string;
  /** The page being read: the first hit from here on is the one to go to. */
  from: number;
  /** Called now and then with all hits so far, in document order, and the one to go to or -1. */
  publish(hits: PdfFindMatch[], current: number): void;
  isCancelled(): boolean;
}

const PUBLISHED_EVERY = 25;

/** Searches a document page by page. Answers whether any page has text at all, or null when cancelled. */
export async function searchDocument(search: Search): Promise<boolean | null> {
  const { index, pageCount, query, from } = search;
  const wanted = foldQuery(query);
  const hits: PdfFindMatch[] = [];
  let hasText = false;
  let current = -1;
  for (let page = 1; page <= pageCount; page += 1) {
    const text = index.knownText(page) ?? (await index.pageText(page).catch(() => null));
    if (search.isCancelled()) return null;
    if (text) {
      hasText ||= text.searchable.trim() !== "";
      if (text.searchable.includes(wanted)) {
        for (const segs of matchFindQuery(text.items, query, text.searchable)) hits.push({ page, segs });
      }
    }
    if (page % PUBLISHED_EVERY !== 0 && page !== pageCount) continue;
    if (current < 0) current = hits.findIndex((hit) => hit.page >= from);
    if (current < 0 && page === pageCount && hits.length > 0) current = 0;
    search.publish([...hits], current);
  }
  return hasText;
}
