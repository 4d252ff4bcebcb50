/*
 * Collects the pointer's path in page units and shows it through the store as it grows. At the
 * release the path is tested against the ink of the open sections and the blocks on the page, and
 * what it catches becomes the selection. A later press can take hold of that selection through the
 * lasso or near an object's box.
 */
import { blockBounds } from "../model/bounds";
import { catchesBlock, catchesStroke, isInside, pathBox } from "../model/lasso";
import type { Point } from "../model/objects";
import type { Canvas } from "../state/canvas";
import { visibleInk } from "./erasing";
import { samplesOf, type Gesture, type Surface } from "./gesture";

const HIT_MARGIN = 8;

/** Draws a lasso, which selects what it holds when it is let go. */
export function startLasso({ canvas }: Surface, press: PointerEvent): Gesture {
  const path: Point[] = [];
  const add = (event: PointerEvent): void => {
    if (canvas.store.getState().tool !== "lasso") return;
    for (const sample of samplesOf(event)) {
      const point = canvas.viewport.pagePoint(sample);
      if (point) path.push([point.x, point.y]);
    }
    // The store gets a copy, since `path` keeps growing.
    canvas.store.setState({ lasso: [...path] });
  };
  add(press);
  return {
    move: add,
    end() {
      // Fewer than three points enclose nothing, so a tap leaves the selection as it was.
      if (path.length > 2 && canvas.store.getState().tool === "lasso") canvas.select(caughtBy(canvas, path));
    },
    drop: () => canvas.store.setState({ lasso: [] }),
  };
}

function caughtBy(canvas: Canvas, path: readonly Point[]): string[] {
  const box = pathBox(path);
  const caught = new Set<string>();
  for (const { strokes, bodyTop } of visibleInk(canvas)) {
    // The path moves into the section's coordinates, as its box does below.
    const own = path.map(([x, y]): Point => [x, y - bodyTop]);
    for (const stroke of strokes.near({ ...box, y: box.y - bodyTop })) {
      if (catchesStroke(own, stroke)) caught.add(stroke.id);
    }
  }
  for (const block of canvas.blocksOnPage()) if (catchesBlock(path, block)) caught.add(block.id);
  // Ids come out in the order of the object list, not in that of the search.
  return canvas.store.getState().objects.flatMap(({ id }) => (caught.has(id) ? [id] : []));
}

/** Whether a press takes hold of the selection. */
export function isInSelection(canvas: Canvas, { x, y }: { x: number; y: number }): boolean {
  const { selection, lasso } = canvas.store.getState();
  if (selection.length === 0) return false;
  if (lasso.length > 2 && isInside(lasso, x, y)) return true;
  return canvas.selectedOnPage().some((object) => {
    // A box from 100 to 150 is held from 92 to 158.
    const box = blockBounds(object);
    return (
      x >= box.x - HIT_MARGIN &&
      x <= box.x + box.width + HIT_MARGIN &&
      y >= box.y - HIT_MARGIN &&
      y <= box.y + box.height + HIT_MARGIN
    );
  });
}
