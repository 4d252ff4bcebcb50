import { isStroke, pointsOf, type CanvasObject, type InkStroke } from "./objects";

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Bounds {
  minX: number;
  minY: number;
  maxX: number;
  maxY: number;
}

const measured = new WeakMap<InkStroke, Bounds | null>();

/** The box of a stroke's points, relative to its `x` and `y`. An unchanged stroke is measured once. */
export function strokeBounds(stroke: InkStroke): Bounds | null {
  const known = measured.get(stroke);
  if (known !== undefined) return known;
  let minX = Infinity;
  let minY = Infinity;
  let maxX = -Infinity;
  let maxY = -Infinity;
  for (const point of pointsOf(stroke)) {
    const x = point[0];
    const y = point[1];
    if (!Number.isFinite(x) || !Number.isFinite(y)) continue;
    if (x < minX) minX = x;
    if (x > maxX) maxX = x;
    if (y < minY) minY = y;
    if (y > maxY) maxY = y;
  }
  const bounds = minX === Infinity ? null : { minX, minY, maxX, maxY };
  measured.set(stroke, bounds);
  return bounds;
}

/** The box that an object takes up. */
export function blockBounds(object: CanvasObject): Box {
  const ink = isStroke(object) ? strokeBounds(object) : null;
  const x = object.x || 0;
  const y = object.y || 0;
  if (!ink) return { x, y, width: object.width || 300, height: object.height || 150 };
  return { x: x + ink.minX, y: y + ink.minY, width: ink.maxX - ink.minX, height: ink.maxY - ink.minY };
}

/** Where an object begins, in its own form: a stroke at its highest point. */
export function objectTop(object: CanvasObject): number {
  return (object.y || 0) + (isStroke(object) ? (strokeBounds(object)?.minY ?? 0) : 0);
}

/** From its left edge to its right one. */
export function horizontalExtent(object: CanvasObject): [left: number, right: number] {
  const x = object.x || 0;
  if (!isStroke(object)) return [x, x + (object.width || 0)];
  const ink = strokeBounds(object);
  return ink ? [x + ink.minX, x + ink.maxX] : [x, x];
}

export function overlap(a: Box, b: Box): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

/** The smallest box around some objects, or null without any. */
export function objectsBox(objects: CanvasObject[]): Box | null {
  let left = Infinity;
  let top = Infinity;
  let right = -Infinity;
  let bottom = -Infinity;
  for (const object of objects) {
    const box = blockBounds(object);
    left = Math.min(left, box.x);
    top = Math.min(top, box.y);
    right = Math.max(right, box.x + box.width);
    bottom = Math.max(bottom, box.y + box.height);
  }
  return left === Infinity ? null : { x: left, y: top, width: right - left, height: bottom - top };
}
