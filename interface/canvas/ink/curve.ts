import type { Point } from "../model/objects";

/** The cosine of the sharpest turn that is still a curve and not a corner. */
const CORNER = 0.1;
/** How far a curve leaves the straight way at most, as a part of its length. */
export const bulge = 0.2;

/**
 * Draws from one point of a stroke to a later one. The curve passes through all points, with corners where
 * the hand made them.
 */
export function curveTo(
  context: CanvasRenderingContext2D,
  points: readonly Point[],
  from: number,
  to: number,
  [left, top]: Point,
): void {
  const start = points[from];
  const end = points[to];
  if (!start || !end) return;
  const way: Point = [end[0] - start[0], end[1] - start[1]];
  const [startX, startY] = handle(points[from - 1], start, end, way);
  const [endX, endY] = handle(start, end, points[to + 1], way);
  const [x, y] = [left + end[0], top + end[1]];
  context.bezierCurveTo(left + start[0] + startX, top + start[1] + startY, x - endX, y - endY, x, y);
}

/** The direction of a stroke at a point between two others, as long as a third of the way that it is for. */
function handle(before: Point | undefined, point: Point, after: Point | undefined, way: Point): Point {
  const straight: Point = [way[0] / 3, way[1] / 3];
  if (!before || !after) return straight;
  const came: Point = [point[0] - before[0], point[1] - before[1]];
  const goes: Point = [after[0] - point[0], after[1] - point[1]];
  const turn = came[0] * goes[0] + came[1] * goes[1];
  if (turn <= CORNER * Math.hypot(...came) * Math.hypot(...goes)) return straight;
  const [x, y] = [came[0] + goes[0], came[1] + goes[1]];
  const length = Math.hypot(...straight) / Math.hypot(x, y);
  return [x * length, y * length];
}
