type Box = Pick<DOMRect, "left" | "right" | "top" | "bottom">;

/** So many line heights above or below a point a line still tells where its column is. */
const NEAR_LINES = 3;

/**
 * The text that a reader means who points beside it: one on the same row of the same column, if there is
 * any. The end of a short line may well be farther away than the next column.
 */
export function nearestBox<Text extends Box>(texts: Text[], x: number, y: number): Text | null {
  const column = columnAt(texts, x, y);
  const inColumn = texts.filter((box) => !column || (box.right > column.left && box.left < column.right));
  const onRow = inColumn.filter((box) => above(box, y) === 0);
  // A line reaches far to its sides, and hardly above and below.
  return leastOf(onRow.length > 0 ? onRow : inColumn, (box) => beside(box, x) + 8 * above(box, y));
}

/** How far the text reaches to both sides on the line that tells best which column the point is in. */
function columnAt(texts: Box[], x: number, y: number): { left: number; right: number } | null {
  const near = texts.filter((box) => above(box, y) <= NEAR_LINES * (box.bottom - box.top));
  const over = leastOf(near, (box) => beside(box, x) + above(box, y) / 2);
  if (!over) return null;
  const height = over.bottom - over.top;
  const middle = (over.top + over.bottom) / 2;
  const line = texts.filter((box) => above(box, middle) === 0).toSorted((a, b) => a.left - b.left);
  let { left, right } = over;
  // Words stand closer together than columns.
  for (const box of line) if (box.left < right + height) right = Math.max(right, box.right);
  for (const box of line.toReversed()) if (box.right > left - height) left = Math.min(left, box.left);
  return { left, right };
}

function beside(box: Box, x: number): number {
  return Math.max(box.left - x, 0, x - box.right);
}

function above(box: Box, y: number): number {
  return Math.max(box.top - y, 0, y - box.bottom);
}

function leastOf<Value>(values: Value[], measure: (value: Value) => number): Value | null {
  let [least, distance]: [Value | null, number] = [null, Number.POSITIVE_INFINITY];
  for (const value of values) {
    const own = measure(value);
    if (own < distance) [least, distance] = [value, own];
  }
  return least;
}
