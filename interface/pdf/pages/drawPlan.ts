/** What the reader sees and where they are going. */
export interface Reading {
  first: number;
  last: number;
  /** The page under the eye. */
  current: number;
  direction: 1 | -1;
  /** How many pages rush by while one is drawn; 0 when the view stands or moves slowly. */
  lead: number;
}

export interface DrawPlan {
  /** The pages worth drawing, the most urgent first. */
  pages: number[];
  /** More than one at a time reaches more pages, and makes the frames longer. */
  atOnce: number;
  /** So many pages may stay drawn. */
  most: number;
}

const MOST_DRAWN = 10;
const AHEAD = 4;
const BEHIND = 1;
/** 256 MB: a few pages at the largest zoom, all of them at the usual ones. */
const MOST_PIXELS = 64_000_000;

/**
 * While reading: the page under the eye, the others in view, then those that come next. While the pages
 * rush by: those that will be in view when they are done, because what is there now will be gone.
 */
export function planDrawing(reading: Reading, pageCount: number, pixelsOfPage: number): DrawPlan {
  const { first, last, current, direction, lead } = reading;
  const inView = Array.from({ length: last - first + 1 }, (_none, step) => first + step);
  const most = Math.max(inView.length, Math.min(MOST_DRAWN, Math.floor(MOST_PIXELS / pixelsOfPage)));
  const [front, back] = direction === 1 ? [last, first] : [first, last];
  const along = (from: number, count: number): number[] =>
    Array.from({ length: count }, (_none, step) => from + direction * step);

  const isRushing = lead > 0;
  const order = isRushing
    ? [...along(back + direction * lead, inView.length + AHEAD), ...inView]
    : [
        ...inView.toSorted((a, b) => Math.abs(a - current) - Math.abs(b - current)),
        front + direction,
        ...along(back - direction * BEHIND, BEHIND),
        ...along(front + direction * 2, AHEAD - 1),
      ];
  const pages = [...new Set(order)].filter((page) => page >= 1 && page <= pageCount).slice(0, most);
  return { pages, atOnce: isRushing ? 4 : 1, most };
}
