/** What a PDF's own page labels say: entry 0 belongs to page 1, "" to a page without one. */
export type PageLabels = string[] | null;

/** The label printed on a page where it says more than the page's number. */
export function printedPageLabel(labels: PageLabels | undefined, page: number): string | null {
  const label = labels?.[page - 1];
  return label && label !== String(page) ? label : null;
}

/** The page that prints this label, in whatever case. */
export function pageOfPrintedLabel(labels: PageLabels | undefined, label: string): number | null {
  const wanted = label.toLowerCase();
  const index = labels?.findIndex((candidate) => candidate.toLowerCase() === wanted) ?? -1;
  return index < 0 ? null : index + 1;
}

interface Labelled {
  pageLabels?: PageLabels;
}

export function pdfPageCaption(document: Labelled, page: number): string {
  const label = printedPageLabel(document.pageLabels, page);
  return label === null ? `PDF page ${page}` : `PDF page ${page} (printed p. ${label})`;
}

export function pageNumberWithPrinted(document: Labelled, page: number): string {
  const label = printedPageLabel(document.pageLabels, page);
  return label === null ? String(page) : `${page} (${label})`;
}

/** The labels, or null when they only repeat the page numbers. */
export function meaningfulPageLabels(
  labels: readonly (string | null | undefined)[] | null,
  pageCount: number,
): PageLabels {
  if (labels === null) return null;
  const shown = Array.from({ length: pageCount }, (_none, index) => labels[index] ?? "");
  return shown.every((label, index) => label === "" || label === String(index + 1)) ? null : shown;
}
