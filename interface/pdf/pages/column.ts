/** Where every page lies in the column: plain numbers, so that no question needs the screen. */

/** In page units: PDF points at zoom 1. */
export interface PageSize {
  width: number;
  height: number;
}

export interface Column {
  zoom: number;
  /** Of the page boxes, in whole pixels: positions stay exact over a thousand pages. */
  widths: number[];
  heights: number[];
  tops: number[];
  width: number;
  height: number;
}

/** A spot in the document that stays the same when pages change their size. */
export interface Place {
  page: number;
  /** How far into the page, as a share of its height; a little below 0 at the document's very top. */
  frac: number;
  /** How far the view is moved beside the middle of the column; left alone when absent. */
  aside?: number;
}

/** A spot on a page in page units. It may lie in the gap below the page. */
export interface PagePoint {
  page: number;
  x: number;
  y: number;
}

export const GAP = 16;
/** What stays free above a page that was gone to. */
const MARGIN = 8;

export function columnOf(sizes: PageSize[], zoom: number): Column {
  const column: Column = { zoom, widths: [], heights: [], tops: [], width: 0, height: GAP };
  for (const size of sizes) {
    const width = Math.max(1, Math.round(size.width * zoom));
    const height = Math.max(1, Math.round(size.height * zoom));
    column.widths.push(width);
    column.heights.push(height);
    column.tops.push(column.height);
    column.width = Math.max(column.width, width + 2 * GAP);
    column.height += height + GAP;
  }
  return column;
}

/** The last page that begins at or above `y`; page 1 when none does. */
export function pageAt({ tops }: Column, y: number): number {
  let low = 0;
  let high = tops.length - 1;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (tops[middle]! <= y) low = middle;
    else high = middle - 1;
  }
  return low + 1;
}

/** The page that counts as the one being read: what lies a good third down the view. */
export function currentPageOf(column: Column, scrollTop: number, viewHeight: number): number {
  return pageAt(column, scrollTop + 0.35 * viewHeight);
}

/** The pages of which something lies between two heights. */
export function pagesBetween(column: Column, from: number, to: number): { first: number; last: number } {
  const last = pageAt(column, to);
  const first = pageAt(column, from);
  const isPast = column.tops[first - 1]! + column.heights[first - 1]! < from;
  return { first: isPast ? Math.min(first + 1, last) : first, last };
}

export function placeAt(column: Column, scrollTop: number): Place {
  const page = pageAt(column, scrollTop + MARGIN);
  const into = scrollTop + MARGIN - (column.tops[page - 1] ?? 0);
  return { page, frac: into / (column.heights[page - 1] ?? 1) };
}

/** The scroll position that shows a place at the top of the view. */
export function scrollTopOf(column: Column, { page, frac }: Place): number {
  const index = page - 1;
  return Math.max(0, (column.tops[index] ?? 0) - MARGIN + frac * (column.heights[index] ?? 0));
}

/** The sideways scroll that shows a page, when it lies wholly beside a view that is scrolled to `left`. */
export function leftShowing(column: Column, viewWidth: number, page: number, left: number): number {
  const width = column.widths[page - 1]!;
  const start = leftOf(column, Math.max(column.width, viewWidth), page);
  const isBeside = start >= left + viewWidth || start + width <= left;
  return isBeside ? Math.min(start - GAP, start + (width - viewWidth) / 2) : left;
}

/** What lies at a spot of the column. Pages are centred in `columnWidth`. */
export function pointAt(column: Column, columnWidth: number, x: number, y: number): PagePoint {
  const page = pageAt(column, y);
  return {
    page,
    x: (x - leftOf(column, columnWidth, page)) / column.zoom,
    y: (y - column.tops[page - 1]!) / column.zoom,
  };
}

/** Where a spot of a page lies in the column. The gap below a page keeps its size at every zoom. */
export function spotOf(column: Column, columnWidth: number, point: PagePoint, size: PageSize): Spot {
  const beyond = Math.max(0, point.y - size.height);
  return {
    x: leftOf(column, columnWidth, point.page) + point.x * column.zoom,
    y: column.tops[point.page - 1]! + (point.y - beyond) * column.zoom + Math.min(beyond, GAP),
  };
}

export interface Spot {
  x: number;
  y: number;
}

function leftOf(column: Column, columnWidth: number, page: number): number {
  return (columnWidth - column.widths[page - 1]!) / 2;
}
