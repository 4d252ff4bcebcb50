import { blockBounds, overlap, type Box } from "./bounds";
import { isStroke, pointsOf, type CanvasObject, type InkStroke, type Point } from "./objects";

/** Even-odd rule over the path closed into a polygon. */
export function isInside(polygon: readonly Point[], x: number, y: number): boolean {
  let inside = false;
  let before = polygon.at(-1);
  for (const point of polygon) {
    if (before && point[1] > y !== before[1] > y) {
      const crossing = ((before[0] - point[0]) * (y - point[1])) / (before[1] - point[1]) + point[0];
      if (x < crossing) inside = !inside;
    }
    before = point;
  }
  return inside;
}

export function pathBox(path: readonly Point[]): Box {
  let left = Infinity;
  let top = Infinity;
  let right = -Infinity;
  let bottom = -Infinity;
  for (const [x, y] of path) {
    left = Math.min(left, x);
    right = Math.max(right, x);
    top = Math.min(top, y);
    bottom = Math.max(bottom, y);
  }
  return { x: left, y: top, width: right - left, height: bottom - top };
}

/** A lasso catches a stroke by a single point. */
export function catchesStroke(path: readonly Point[], stroke: InkStroke): boolean {
  return pointsOf(stroke).some(([x, y]) => isInside(path, (stroke.x || 0) + x, (stroke.y || 0) + y));
}

/** A lasso catches a block by its middle or a corner, or when it is drawn within the block. */
export function catchesBlock(path: readonly Point[], block: CanvasObject): boolean {
  const { x, y, width } = blockBounds(block);
  const height = block.height || 120;
  if (!overlap({ x, y, width, height }, pathBox(path))) return false;
  const places: Point[] = [
    [x + width / 2, y + height / 2],
    [x, y],
    [x + width, y],
    [x, y + height],
    [x + width, y + height],
  ];
  return (
    places.some((place) => isInside(path, place[0], place[1])) ||
    path.some(([px, py]) => px >= x && px <= x + width && py >= y && py <= y + height)
  );
}

/** An eraser takes a whole stroke by any part of its line, since a quick hand leaves few points on it. */
export function isWithinReach(stroke: InkStroke, x: number, y: number, radius: number): boolean {
  const place: Point = [x - (stroke.x || 0), y - (stroke.y || 0)];
  return pointsOf(stroke).some(
    (point, index, points) => distanceTo(place, points[index - 1] ?? point, point) <= radius,
  );
}

/** From a place to the nearest one between two others. */
function distanceTo([x, y]: Point, [fromX, fromY]: Point, [toX, toY]: Point): number {
  const [wayX, wayY] = [toX - fromX, toY - fromY];
  const along = ((x - fromX) * wayX + (y - fromY) * wayY) / (wayX ** 2 + wayY ** 2 || 1);
  const part = Math.min(1, Math.max(0, along));
  return Math.hypot(fromX + part * wayX - x, fromY + part * wayY - y);
}

export function movePath(path: readonly Point[], dx: number, dy: number): Point[] {
  return path.map(([x, y]) => [x + dx, y + dy]);
}

/** Moves an object; a stroke carries its horizontal place in its points. */
export function moveObject(object: CanvasObject, dx: number, dy: number): CanvasObject {
  if (!isStroke(object)) return { ...object, x: object.x + dx, y: object.y + dy };
  if (dx === 0) return { ...object, y: object.y + dy };
  const points = pointsOf(object).map(([x, y]): Point => [x + dx, y]);
  const moved: InkStroke = {
    ...object,
    y: object.y + dy,
    width: object.width + dx,
    content: { ...object.content, points },
  };
  return moved;
}
