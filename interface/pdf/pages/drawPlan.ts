/** What the reader sees and where they are going. */
export interface Reading {
  first: number;
  last: number;
  /** The page under the eye. */
  current: number;
  direction: 1 | -1;
}

const MOST_DRAWN = 10;
const AHEAD = 4;
const BEHIND = 1;
/** About 500 MB: a few pages at the largest zoom, all of them at the usual ones. */
const MOST_PIXELS = 128_000_000;

/**
 * The pages worth drawing, the most urgent first: the one under the eye, the others in view, then those
 * that come next.
 */
export function pagesToDraw(reading: Reading, pageCount: number, most: number): number[] {
  const { first, last, current, direction } = reading;
  const inView: number[] = [];
  for (let page = first; page <= last; page += 1) inView.push(page);
  inView.sort((a, b) => Math.abs(a - current) - Math.abs(b - current));
  const [ahead, behind] = direction === 1 ? [last, first] : [first, last];
  const next = Array.from({ length: AHEAD }, (_none, step) => ahead + direction * (step + 1));
  const back = Array.from({ length: BEHIND }, (_none, step) => behind - direction * (step + 1));
  const near = [...next.slice(0, 1), ...back, ...next.slice(1)];
  return [
    ...inView,
    ...near.filter((page) => page >= 1 && page <= pageCount).slice(0, Math.max(0, most - inView.length)),
  ];
}

/** How many pages of this many pixels may stay drawn. */
export function mostDrawn(pixelsOfPage: number): number {
  return Math.max(1, Math.min(MOST_DRAWN, Math.floor(MOST_PIXELS / pixelsOfPage)));
}
