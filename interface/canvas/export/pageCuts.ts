/** One page of a long picture, from one height of it to another. */
export interface PageCut {
  top: number;
  bottom: number;
}

/** A page may end early to spare what stands across its end, but not above this part of it. */
const EARLIEST_CUT = 0.45;

/**
 * Cuts a long page into pages of one height, below an object where one ends in the lower half. What lies
 * below the last allowed page is left out: compare the last `bottom` with `height`.
 */
export function paginateForPdf(
  height: number,
  pageHeight: number,
  objectBottoms: readonly number[],
  { maxPages = 200, gap = 8 } = {},
): PageCut[] {
  if (!(height > 0) || !(pageHeight > 0)) return [];
  const bottoms = objectBottoms
    .filter((bottom) => Number.isFinite(bottom) && bottom > 0)
    .sort((a, b) => a - b);
  const pages: PageCut[] = [];
  for (let top = 0; top < height && pages.length < maxPages;) {
    let bottom = Math.min(height, top + pageHeight);
    if (bottom < height) {
      const last = bottoms.findLast((end) => end <= bottom) ?? 0;
      if (last > top + EARLIEST_CUT * pageHeight) bottom = Math.min(height, Math.ceil(last) + gap);
    }
    pages.push({ top, bottom });
    top = bottom;
  }
  return pages;
}
