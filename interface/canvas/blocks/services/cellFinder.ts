import { resolveObjectCell, type NotebookCell } from "../../model/cells";
import type { CanvasObject } from "../../model/objects";

/** Tells in which section an object stands. */
export function cellFinder(cells: readonly NotebookCell[]): (object: CanvasObject) => string | null {
  return (object) => resolveObjectCell(cells, object.cellId).cell?.id ?? null;
}
