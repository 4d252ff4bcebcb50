import { strokeBounds, type Bounds, type Box } from "./bounds";
import type { InkStroke } from "./objects";

const CELL = 256;
/** A stroke that reaches over more cells is kept apart and always looked at. */
const MOST_CELLS = 400;

interface Entry {
  stroke: InkStroke;
  /** In whole units, outwards: such numbers take the least memory. */
  box: Bounds;
  order: number;
}

/** Finds the strokes near a place without going through all of them. */
export class StrokeIndex {
  private readonly entries = new Map<string, Entry>();
  private readonly cells = new Map<number, Set<Entry>>();
  private readonly large = new Set<Entry>();
  /** Where strokes stood that are gone, so that undo puts them back between their neighbours. */
  private readonly formerOrders = new Map<string, number>();
  private nextOrder = 0;

  get size(): number {
    return this.entries.size;
  }

  add(stroke: InkStroke): void {
    this.remove(stroke.id);
    const ink = strokeBounds(stroke);
    if (!ink) return;
    const order = this.formerOrders.get(stroke.id) ?? this.nextOrder++;
    const x = stroke.x || 0;
    const y = stroke.y || 0;
    const box = {
      minX: Math.floor(x + ink.minX),
      minY: Math.floor(y + ink.minY),
      maxX: Math.ceil(x + ink.maxX),
      maxY: Math.ceil(y + ink.maxY),
    };
    const entry = { stroke, box, order };
    this.entries.set(stroke.id, entry);
    const keys = keysOf(box);
    if (!keys) this.large.add(entry);
    for (const key of keys ?? []) {
      const cell = this.cells.get(key);
      if (cell) cell.add(entry);
      else this.cells.set(key, new Set([entry]));
    }
  }

  remove(id: string): void {
    const entry = this.entries.get(id);
    if (!entry) return;
    this.entries.delete(id);
    this.formerOrders.set(id, entry.order);
    this.large.delete(entry);
    for (const key of keysOf(entry.box) ?? []) this.cells.get(key)?.delete(entry);
  }

  /** The strokes whose points' boxes come within `margin` of a box, in paint order. */
  near(box: Box, margin = 0): InkStroke[] {
    const area = {
      minX: box.x - margin,
      minY: box.y - margin,
      maxX: box.x + box.width + margin,
      maxY: box.y + box.height + margin,
    };
    const keys = keysOf(area);
    const found = new Set<Entry>();
    const consider = (entry: Entry): void => {
      if (touches(entry.box, area)) found.add(entry);
    };
    this.large.forEach(consider);
    if (keys && keys.length < this.cells.size) for (const key of keys) this.cells.get(key)?.forEach(consider);
    else this.entries.forEach(consider);
    return [...found].sort((a, b) => a.order - b.order).map((entry) => entry.stroke);
  }
}

function touches(a: Bounds, b: Bounds): boolean {
  return a.minX <= b.maxX && a.maxX >= b.minX && a.minY <= b.maxY && a.maxY >= b.minY;
}

/** Two cells may share a key: that costs a comparison and finds nothing wrong. */
function keysOf({ minX, minY, maxX, maxY }: Bounds): number[] | null {
  const left = Math.floor(minX / CELL);
  const right = Math.floor(maxX / CELL);
  const top = Math.floor(minY / CELL);
  const bottom = Math.floor(maxY / CELL);
  if (!((right - left + 1) * (bottom - top + 1) <= MOST_CELLS)) return null;
  const keys: number[] = [];
  for (let row = top; row <= bottom; row += 1) {
    for (let column = left; column <= right; column += 1) keys.push(row * 4099 + column);
  }
  return keys;
}
