export const FIRST_ZOOM = 1.25;
export const ZOOM_STEP = 0.25;
const SMALLEST = 0.5;
const LARGEST = 4;

const LINE = 16;
const PAGE = 400;
const MOST_AT_ONCE = 200;

/** The nearest zoom that the viewer offers. */
export function zoomNear(zoom: number): number {
  return Math.round(withinRange(zoom) * 100) / 100;
}

export function withinRange(zoom: number): number {
  return Math.min(LARGEST, Math.max(SMALLEST, zoom));
}

/** The zoom that a key asks for together with Ctrl, where browsers zoom the whole window; null for others. */
export function zoomForKey(key: string, zoom: number): number | null {
  if (key === "+" || key === "=") return zoom + ZOOM_STEP;
  if (key === "-") return zoom - ZOOM_STEP;
  return key === "0" ? FIRST_ZOOM : null;
}

/** By how much one turn of the wheel changes the zoom. */
export function wheelFactor({ deltaY, deltaMode }: Pick<WheelEvent, "deltaY" | "deltaMode">): number {
  const pixels = deltaY * ([1, LINE, PAGE][deltaMode] ?? 1);
  return Math.exp(-Math.min(MOST_AT_ONCE, Math.max(-MOST_AT_ONCE, pixels)) * 0.0018);
}
