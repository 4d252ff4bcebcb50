import { bodyTopOf, cellAtPageY, type NotebookLayout } from "./cells";
import type { CanvasObject } from "./objects";

/**
 * A notebook with sections stores `y` from the top of the object's section ("section form"). Placing and
 * hit tests want it from the top of the page ("page form"). Without sections both are the same.
 */

const remembered = new WeakMap<CanvasObject, { bodyTop: number; onPage: CanvasObject }>();

/** An unchanged object that stands where it stood gives the same value again. */
export function toPage(object: CanvasObject, layout: NotebookLayout | null): CanvasObject {
  if (!layout) return object;
  const bodyTop = bodyTopOf(layout, object.cellId);
  const known = remembered.get(object);
  if (known?.bodyTop === bodyTop) return known.onPage;
  const onPage = { ...object, y: object.y + bodyTop };
  remembered.set(object, { bodyTop, onPage });
  return onPage;
}

export function listToPage(objects: CanvasObject[], layout: NotebookLayout | null): CanvasObject[] {
  return layout ? objects.map((object) => toPage(object, layout)) : objects;
}

/**
 * Brings a page-form list back. Objects that did not move up or down stay in their section; others, and
 * new ones, join the section under their top.
 */
export function listToSections(
  onPage: CanvasObject[],
  stored: ReadonlyMap<string, CanvasObject>,
  layout: NotebookLayout | null,
): CanvasObject[] {
  if (!layout) return onPage;
  return onPage.map((object) => {
    const old = stored.get(object.id);
    if (old && remembered.get(old)?.onPage === object) return old;
    if (old && object.y === old.y + bodyTopOf(layout, old.cellId)) {
      return { ...object, y: old.y, cellId: old.cellId ?? null };
    }
    return intoSection(object, layout);
  });
}

/** Puts a page-form object into the section under its top. */
export function intoSection(object: CanvasObject, layout: NotebookLayout | null): CanvasObject {
  const cell = cellAtPageY(layout, object.y);
  return cell ? { ...object, cellId: cell.id, y: object.y - cell.bodyTop } : object;
}
