import {
  hundredth,
  isStroke,
  pointsOf,
  thousandth,
  type CanvasObject,
  type InkStroke,
  type Point,
} from "./objects";

/**
 * Rounds what strokes from elsewhere hold in needless digits. Untouched objects stay the same values, and
 * so does the list when nothing changed.
 */
export function roundStrokePoints(objects: CanvasObject[]): CanvasObject[] {
  let changed = false;
  const rounded = objects.map((object) => {
    const next = isStroke(object) && !isRound(object.content) ? roundStroke(object) : object;
    changed ||= next !== object;
    return next;
  });
  return changed ? rounded : objects;
}

type Ink = { points?: unknown; pressures?: unknown };

/** Runs over every number of a notebook when it is opened, so it makes nothing. */
function isRound({ points, pressures }: Ink = {}): boolean {
  if (Array.isArray(points)) {
    for (const point of points as unknown[]) {
      if (isPoint(point) && (hundredth(point[0]) !== point[0] || hundredth(point[1]) !== point[1]))
        return false;
    }
  }
  if (Array.isArray(pressures)) {
    for (const value of pressures as unknown[]) {
      if (isNumber(value) && thousandth(value) !== value) return false;
    }
  }
  return true;
}

function roundStroke(stroke: InkStroke): InkStroke {
  const { pressures } = stroke.content;
  const points = pointsOf(stroke).map((point): Point =>
    isPoint(point) ? [hundredth(point[0]), hundredth(point[1])] : point,
  );
  const content = { ...stroke.content, points };
  if (Array.isArray(pressures)) {
    content.pressures = pressures.map((value) => (isNumber(value) ? thousandth(value) : value));
  }
  return { ...stroke, content };
}

function isNumber(value: unknown): value is number {
  return typeof value === "number" && Number.isFinite(value);
}

function isPoint(point: unknown): point is Point {
  return Array.isArray(point) && point.length === 2 && isNumber(point[0]) && isNumber(point[1]);
}
