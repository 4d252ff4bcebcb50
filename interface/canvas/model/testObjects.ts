/*
 * Builds blocks and strokes with plain defaults; whatever a test passes is spread last and wins.
 */
import type { CanvasObject, InkStroke, Point } from "./objects";

/** Objects for tests, with only what matters named. */
export function block(id: string, more: Partial<CanvasObject> = {}): CanvasObject {
  return {
    id,
    type: "paragraph",
    x: 100,
    y: 0,
    width: 300,
    height: 100,
    zIndex: 1,
    content: {},
    isEditing: false,
    createdAt: 1,
    ...more,
  };
}

/**
 * The width is the rightmost x, since x is 0, and no points give 0. Neither size is worked out
 * again when `more` brings other content.
 */
export function stroke(id: string, points: Point[], more: Partial<InkStroke> = {}): InkStroke {
  const width = Math.max(0, ...points.map(([x]) => x));
  const height = Math.max(0, ...points.map(([, y]) => y));
  const made = block(id, { type: "sketch", x: 0, width, height }) as unknown as InkStroke;
  return { ...made, content: { points }, ...more };
}
