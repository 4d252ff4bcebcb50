/*
 * Duplicates the chosen objects or pushes a section's lower part down. Both read the list from the
 * store, hand a whole new list to `recordSectionStep` and then move the lasso by the same
 * distance, so that its outline stays around what it enclosed.
 */
import { objectTop } from "../model/bounds";
import { resolveObjectCell } from "../model/cells";
import { copiesOf } from "../model/copying";
import { movePath } from "../model/lasso";
import type { Canvas } from "./canvas";

const DUPLICATE_OFFSET = 32;
const ROOM = 120;

/** Steps by which the selection's buttons move things. */
export interface Arranging {
  /** Puts copies beside some objects and selects them. */
  duplicate(ids: readonly string[]): void;
  /** Pushes some objects, and all below them in their section, down. */
  makeRoom(ids: readonly string[]): void;
}

export function createArranging({
  store,
  objects,
  showStatus,
}: Pick<Canvas, "store" | "objects" | "showStatus">): Arranging {
  const moveLasso = (dx: number, dy: number): void =>
    store.setState(({ lasso }) => ({ lasso: movePath(lasso, dx, dy) }));

  return {
    duplicate(ids) {
      const chosen = new Set(ids);
      const list = store.getState().objects;
      // Filtering the list, not walking through the ids, keeps the originals in paint order and
      // drops unknown ids and hidden objects.
      const originals = list.filter((object) => chosen.has(object.id) && !object.hidden);
      const copies = copiesOf(originals, list, DUPLICATE_OFFSET, DUPLICATE_OFFSET);
      if (copies.length === 0) return;
      objects.recordSectionStep([...list, ...copies]);
      store.setState({ selection: copies.map((copy) => copy.id) });
      moveLasso(DUPLICATE_OFFSET, DUPLICATE_OFFSET);
      const what = copies.length === 1 ? "" : ` ${copies.length} items`;
      showStatus(`Duplicated${what}. Drag the copy where you want it.`);
    },
    makeRoom(ids) {
      const { cells, objects: list } = store.getState();
      const chosen = ids.flatMap((id) => objects.byId.get(id) ?? []);
      const cellOf = (cellId: string | null | undefined) => resolveObjectCell(cells, cellId).cell;
      // The set holds each section once, so anything in `others` means that the selection spans
      // more than one.
      const [section, ...others] = new Set(chosen.map((object) => cellOf(object.cellId)));
      if (chosen.length === 0) return;
      if (others.length > 0) {
        showStatus("The selection is in two sections. Select within one section to make room.");
        return;
      }
      // Half a unit of slack: with the highest top at 300, whatever starts at 299.5 or lower on
      // the page moves too.
      const top = chosen.reduce((least, object) => Math.min(least, objectTop(object)), Infinity) - 0.5;
      // The list is mapped whole, so unselected objects of the section move as well, and those
      // outside it stay the same values.
      objects.recordSectionStep(
        list.map((object) =>
          cellOf(object.cellId) === section && objectTop(object) >= top
            ? { ...object, y: object.y + ROOM }
            : object,
        ),
      );
      moveLasso(0, ROOM);
    },
  };
}
