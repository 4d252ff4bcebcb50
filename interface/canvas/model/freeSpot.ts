import { blockBounds, type Box } from "./bounds";
import type { CanvasObject } from "./objects";

const GAP = 16;
const STEP = 24;

export interface FreeSpot {
  x: number;
  y: number;
  /** It is out of view, so the view has to go there. */
  isBelow: boolean;
}

/**
 * Where a new block of this size fits into the part of the page in view, row by row from the top left.
 * When that is full the place is below everything. `covered` is kept free too.
 */
export function findFreeSpot(
  objects: CanvasObject[],
  view: Box,
  width: number,
  height = 160,
  covered: Box[] = [],
): FreeSpot {
  const boxes = objects.map(blockBounds).filter((box) => box.width > 0 && box.height > 0);
  const near = [...covered, ...boxes].filter(
    (box) => box.y < view.y + view.height + GAP && box.y + box.height > view.y - GAP,
  );
  const lastLeft = Math.max(view.x + STEP, view.x + view.width - STEP - width);
  for (let y = view.y + STEP; y + height <= view.y + view.height - STEP; y += STEP) {
    const row = near.filter((box) => y < box.y + box.height + GAP && y + height + GAP > box.y);
    for (let x = view.x + STEP; x <= lastLeft; x += STEP) {
      if (row.every((box) => x >= box.x + box.width + GAP || x + width + GAP <= box.x)) {
        return { x: Math.round(x), y: Math.round(y), isBelow: false };
      }
    }
  }
  const bottom = boxes.reduce((lowest, box) => Math.max(lowest, box.y + box.height), view.y);
  const x = Math.round(view.x + Math.max(STEP, (view.width - width) / 2));
  return { x, y: Math.round(bottom + 32), isBelow: true };
}
