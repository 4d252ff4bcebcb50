import { resolveObjectCell, type NotebookLayout } from "./cells";
import type { CanvasObject } from "./objects";

/** Whether an object is painted: not replaced by another one, and not in a collapsed section. */
export function isVisible(object: CanvasObject, layout: NotebookLayout | null): boolean {
  if (object.hidden) return false;
  return layout === null || resolveObjectCell(layout.cells, object.cellId).cell?.collapsed !== true;
}

export interface PageSize {
  width: number;
  height: number;
}

const LOWEST_BOTTOM = 1000;

/** The page in page units: what is on it and room to go on. */
export function pageSize(objects: CanvasObject[], layout: NotebookLayout | null): PageSize {
  let right = 0;
  let bottom = LOWEST_BOTTOM;
  const bodies = new Map(layout?.cells.map((cell) => [cell.id, cell]));
  const first = layout?.cells[0];
  const last = layout?.cells.at(-1);
  for (const object of objects) {
    const cell = first && (object.cellId ? (bodies.get(object.cellId) ?? last) : first);
    if (object.hidden || cell?.collapsed) continue;
    const isInk = object.type === "sketch";
    const own = (object.x || 0) + (isInk ? object.width + 200 : (object.width || 300) + 80);
    if (own > right) right = own;
    const low = (cell?.bodyTop ?? 0) + (object.y || 0) + (object.height || (isInk ? 0 : 150));
    if (low > bottom) bottom = low;
  }
  return { width: right, height: Math.max(bottom + 800, (layout?.totalHeight ?? 0) + 400) };
}
