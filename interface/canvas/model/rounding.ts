import { hundredth, isStroke, pointsOf, thousandth, type CanvasObject, type Point } from "./objects";

/**
 * Rounds what strokes from elsewhere hold in needless digits. Untouched objects stay the same values, and
 * so does the list when nothing changed.
 */
export function roundStrokePoints(objects: CanvasObject[]): CanvasObject[] {
  let changed = false;
  const rounded = objects.map((object) => {
    const next = roundStroke(object);
    changed ||= next !== object;
    return next;
  });
  return changed ? rounded : objects;
}

function roundStroke(object: CanvasObject): CanvasObject {
  if (!isStroke(object)) return object;
  const points = pointsOf(object);
  const { pressures } = object.content ?? {};
  const isRound =
    points.every((point) => !isPoint(point) || point.every((value) => hundredth(value) === value)) &&
    (!Array.isArray(pressures) ||
      pressures.every((value) => !isNumber(value) || thousandth(value) === value));
  if (isRound) return object;
  return {
    ...object,
    content: {
      ...object.content,
      points: points.map((point): Point =>
        isPoint(point) ? [hundredth(point[0]), hundredth(point[1])] : point,
      ),
      ...(Array.isArray(pressures)
        ? { pressures: pressures.map((value) => (isNumber(value) ? thousandth(value) : value)) }
        : {}),
    },
  };
}

function isNumber(value: unknown): value is number {
  return typeof value === "number" && Number.isFinite(value);
}

function isPoint(point: unknown): point is Point {
  return Array.isArray(point) && point.length === 2 && point.every(isNumber);
}
