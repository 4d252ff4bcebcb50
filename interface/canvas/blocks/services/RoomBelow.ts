import { horizontalExtent, objectTop } from "../../model/bounds";
import { shiftCellObjects } from "../../model/flow";
import type { CanvasObject } from "../../model/objects";

const GAP = 16;
const TOLERANCE = 0.5;

interface Push {
  /** Where the block ended, and where it stood, when nothing was pushed yet. */
  bottom: number;
  y: number;
  /** How many objects there were: with a new one between, nothing comes back. */
  count: number;
  moved: { id: string; from: number; to: number }[];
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
    const before = this.pushes.get(id);
    const restored = before ? giveBack(objects, block, before) : null;
    const start = restored ?? objects;
    const bottom = (restored && before?.bottom) || block.y + previousHeight;
    const next = pushDown(start, block, bottom, cellOf);
    if (next === start) this.pushes.delete(id);
    else {
      const moved = next.flatMap((object, index) => {
        const from = start[index]?.y ?? object.y;
        return object.y === from ? [] : [{ id: object.id, from, to: object.y }];
      });
      this.pushes.set(id, { bottom, y: block.y, count: objects.length, moved });
    }
    return next;
  }
}

/** Null when something has changed since, so that the present places are the user's. */
function giveBack(objects: CanvasObject[], block: CanvasObject, push: Push): CanvasObject[] | null {
  if (block.y !== push.y || objects.length !== push.count) return null;
  const places = new Map(push.moved.map((move) => [move.id, move]));
  const isUntouched = objects.every((object) => (places.get(object.id)?.to ?? object.y) === object.y);
  if (!isUntouched) return null;
  return objects.map((object) => {
    const move = places.get(object.id);
    return move ? { ...object, y: move.from } : object;
  });
}

function pushDown(
  objects: CanvasObject[],
  block: CanvasObject,
  oldBottom: number,
  cellOf: CellOf,
): CanvasObject[] {
  const cell = cellOf(block);
  const wanted = block.y + block.height + GAP;
  const [left, right] = horizontalExtent(block);
  let obstacle = Infinity;
  for (const object of objects) {
    if (object === block || object.hidden || cellOf(object) !== cell) continue;
    const top = objectTop(object);
    if (top < oldBottom - TOLERANCE || top >= wanted || top >= obstacle) continue;
    const [otherLeft, otherRight] = horizontalExtent(object);
    if (otherRight > left && otherLeft < right) obstacle = top;
  }
  if (obstacle === Infinity) return objects;
  const except = new Set([block.id]);
  return shiftCellObjects(objects, {
    cellOf,
    cell,
    fromY: obstacle,
    dy: Math.ceil(wanted - obstacle),
    except,
  });
}
