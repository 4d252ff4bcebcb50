import { pushDownAfterGrowth } from "../../model/flow";
import type { CanvasObject } from "../../model/objects";

interface Push {
  /** Where the block ended, and where it stood, when nothing was pushed yet. */
  bottom: number;
  y: number;
  /** How many objects there were: with a new one between, nothing comes back. */
  count: number;
  /** Where each pushed object stood. */
  places: Map<string, number>;
  /** How far they have been pushed by now. Undo brings back any of these. */
  shifts: Set<number>;
}

type CellOf = (object: CanvasObject) => string | null;

/**
 * Keeps what stands below a block clear of it: pushed down while the block is tall, as when its editor is
 * open, and back where it was afterwards. Ink and blocks that lie on the block stay where they are.
 */
export class RoomBelow {
  private readonly pushes = new Map<string, Push>();

  /** The list after a block has got another height. The same list when nothing moved. */
  adjust(objects: CanvasObject[], id: string, previousHeight: number, cellOf: CellOf): CanvasObject[] {
    const block = objects.find((object) => object.id === id);
    if (!block || block.hidden) return objects;
    const known = this.pushes.get(id);
    const restored = known ? giveBack(objects, block, known) : null;
    const start = restored ?? objects;
    const push =
      known && restored
        ? known
        : {
            bottom: block.y + previousHeight,
            y: block.y,
            count: objects.length,
            places: new Map<string, number>(),
            shifts: new Set([0]),
          };
    const next = pushDownAfterGrowth(start, id, cellOf, push.bottom);
    for (const [index, object] of next.entries()) {
      const from = start[index]?.y ?? object.y;
      if (object.y === from) continue;
      push.places.set(object.id, from);
      push.shifts.add(Math.round(object.y - from));
    }
    if (push.places.size > 0) this.pushes.set(id, push);
    return next;
  }
}

/** Null when something has changed since, so that the present places are the user's. */
function giveBack(objects: CanvasObject[], block: CanvasObject, push: Push): CanvasObject[] | null {
  const { y, count, places, shifts } = push;
  if (block.y !== y || objects.length !== count) return null;
  const present = new Set(
    objects.flatMap((object) => {
      const from = places.get(object.id);
      return from === undefined ? [] : [Math.round(object.y - from)];
    }),
  );
  const [shift, ...others] = present;
  if (shift === undefined || others.length > 0 || !shifts.has(shift)) return null;
  if (shift === 0) return objects;
  return objects.map((object) => {
    const from = places.get(object.id);
    return from === undefined ? object : { ...object, y: from };
  });
}
