/*
 * Flattens a PDF's bookmark tree into a list in which order and `level` alone record the nesting.
 * The page ranges are derived from that list, by looking ahead for the next entry that is not
 * deeper. The text listing builds on the ranges, and shortens itself first by whole levels and
 * then by a plain cut.
 */
import type { PDFDocumentProxy } from "pdfjs-dist";
import { pageOfDestination } from "./destination";
import { printedPageLabel, type PageLabels } from "./pageLabels";

/** One bookmark. */
export interface OutlineEntry {
  title: string;
  /** 0 at the top. */
  level: number;
  page: number;
}

const MOST_ENTRIES = 3000;
const LONGEST_TITLE = 120;

type OutlineItem = Pick<
  Awaited<ReturnType<PDFDocumentProxy["getOutline"]>>[number],
  "title" | "dest" | "items"
>;

/** A PDF's bookmarks as one list, in document order. Those that lead nowhere are left out. */
export async function readOutline(
  document: PDFDocumentProxy,
  isStopped: () => boolean,
): Promise<OutlineEntry[]> {
  const entries: OutlineEntry[] = [];
  // Goes depth first and waits for each bookmark before the next, which keeps the entries in
  // document order.
  const walk = async (items: OutlineItem[], level: number): Promise<void> => {
    for (const item of items) {
      // Checked before each item, so a full list or a disposed index ends the walk at every depth.
      if (entries.length >= MOST_ENTRIES || isStopped()) return;
      // A destination that fails to resolve costs only its own entry.
      const page = await pageOfDestination(document, item.dest).catch(() => null);
      const title = item.title.replace(/\s+/g, " ").trim();
      if (title !== "" && page !== null) entries.push({ title, level, page });
      // Runs even when the parent was left out; the children then keep their deeper level.
      await walk((item.items ?? []) as OutlineItem[], level + 1);
    }
  };
  const tree = await document.getOutline().catch(() => null);
  await walk(tree ?? [], 0);
  return entries;
}

/** Adds the last page that each entry covers. */
export function outlineWithRanges(
  outline: OutlineEntry[],
  pageCount?: number,
): (OutlineEntry & { endPage: number })[] {
  const entries = outline.filter((entry) => entry.title && Number.isFinite(entry.page));
  return entries.map((entry, index) => {
    const next = entries.slice(index + 1).find((later) => later.level <= entry.level);
    // Without a page count, an entry with no successor covers just its own page.
    const end = next ? next.page - 1 : (pageCount ?? entry.page);
    // When the next entry starts on the same page, `end` falls before the start; an entry covers
    // at least its own page.
    return { ...entry, endPage: Math.max(entry.page, end) };
  });
}

/** The outline as text for a model; the deepest levels go first when it is too long. */
export function outlineListing(
  outline: OutlineEntry[],
  pageCount: number | undefined,
  labels: PageLabels,
  maxLines = 160,
): string {
  let entries = outlineWithRanges(outline, pageCount);
  let deepest = Math.max(0, ...entries.map((entry) => entry.level));
  // Level 0 is never dropped here, so a long top level is left to the cut below. The ranges were
  // computed before, so they do not change as levels go.
  for (; entries.length > maxLines && deepest > 0; deepest -= 1) {
    entries = entries.filter((entry) => entry.level < deepest);
  }
  const lines = entries.slice(0, maxLines).map(({ title, level, page, endPage }) => {
    const pages = endPage > page ? `pp. ${page}–${endPage}` : `p. ${page}`;
    const printed = printedPageLabel(labels, page);
    const name = title.replace(/\s+/g, " ").slice(0, LONGEST_TITLE);
    return `${"  ".repeat(level)}${name} — ${pages}${printed === null ? "" : ` (printed ${printed})`}`;
  });
  if (entries.length > maxLines) {
    lines.push(`… and more entries (the outline was cut at ${maxLines} lines).`);
  }
  return lines.join("\n");
}
