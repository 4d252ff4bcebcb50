/*
 * Removes the strokes near each pointer sample, from the press through every move, and closes the
 * step at the release. The search goes section by section through `visibleInk`, which the lasso
 * uses too, and compares the pointer in each section's own coordinates.
 */
import { resolveObjectCell, type LaidOutCell } from "../model/cells";
import { isWithinReach } from "../model/lasso";
import type { Canvas } from "../state/canvas";
import { samplesOf, type Gesture, type Surface } from "./gesture";

const PAUSE = 400;

/** Takes whole strokes away where the eraser passes; a sweep is one step to undo. */
export function startErasing({ canvas }: Surface, press: PointerEvent): Gesture {
  const eraseAt = (event: PointerEvent): void => {
    // The tool can change while the pointer is down; the rest of the sweep then erases nothing.
    if (canvas.store.getState().tool !== "eraser") return;
    const erased = new Set(samplesOf(event).flatMap((sample) => strokesUnder(canvas, sample)));
    if (erased.size === 0) return;
    canvas.objects.recordSoon((list) => list.filter((object) => !erased.has(object.id)), PAUSE);
  };
  eraseAt(press);
  return { move: eraseAt, end: () => canvas.objects.finishStep() };
}

function strokesUnder(canvas: Canvas, event: PointerEvent): string[] {
  const point = canvas.viewport.pagePoint(event);
  if (!point) return [];
  const { eraserSize } = canvas.store.getState();
  return visibleInk(canvas).flatMap(({ strokes, bodyTop }) => {
    // Strokes count from the top of their section: a press at 500 with `bodyTop` 300 is looked up
    // at 200.
    const y = point.y - bodyTop;
    return strokes
      .near({ x: point.x, y, width: 0, height: 0 }, eraserSize)
      .filter((stroke) => isWithinReach(stroke, point.x, y, eraserSize))
      .map((stroke) => stroke.id);
  });
}

/** The ink of every section that is open, with the section's place on the page. */
export function visibleInk(canvas: Canvas) {
  const { layout } = canvas.store.getState();
  return [...canvas.ink].flatMap(([key, strokes]) => {
    // Without a layout or a cell the ink counts as open and starts at 0.
    const cell: LaidOutCell | null = layout ? resolveObjectCell(layout.cells, key).cell : null;
    return cell?.collapsed ? [] : [{ strokes, bodyTop: cell?.bodyTop ?? 0 }];
  });
}
