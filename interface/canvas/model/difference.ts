import type { CanvasObject } from "./objects";

/** What lies between two states of a notebook's list. */
export interface Difference {
  /** Values that the later list no longer holds, the old values of changed objects among them. */
  removed: CanvasObject[];
  /** Values that only the later list holds, in its order. */
  added: CanvasObject[];
  /** Whether the later list follows from the earlier one by replacing in place, leaving out and appending. */
  keepsOrder: boolean;
}

/**
 * Compares by identity, which holds because objects are never changed in place. Both ends that the
 * lists share are passed over, so a new stroke or an edit costs little however long the notebook is.
 */
export function differenceOf(before: CanvasObject[], after: CanvasObject[]): Difference {
  if (before === after) return { removed: [], added: [], keepsOrder: true };
  let start = 0;
  const shorter = Math.min(before.length, after.length);
  while (start < shorter && before[start] === after[start]) start += 1;
  let beforeEnd = before.length;
  let afterEnd = after.length;
  while (beforeEnd > start && afterEnd > start && before[beforeEnd - 1] === after[afterEnd - 1]) {
    beforeEnd -= 1;
    afterEnd -= 1;
  }
  const old = before.slice(start, beforeEnd);
  const now = after.slice(start, afterEnd);
  const oldValues = new Set(old);
  const nowValues = new Set(now);
  return {
    removed: old.filter((object) => !nowValues.has(object)),
    added: now.filter((object) => !oldValues.has(object)),
    keepsOrder: keepsOrder(old, now, afterEnd === after.length),
  };
}

function keepsOrder(old: CanvasObject[], now: CanvasObject[], reachesEnd: boolean): boolean {
  const nowIds = new Set(now.map((object) => object.id));
  const kept = old.filter((object) => nowIds.has(object.id));
  return (
    kept.every((object, index) => object.id === now[index]?.id) && (reachesEnd || now.length === kept.length)
  );
}
