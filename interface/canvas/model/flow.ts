import { horizontalExtent, objectTop } from "./bounds";
import { isStroke, type CanvasObject } from "./objects";

/** Flow blocks mirror a LaTeX document's text: they form one column and keep their distance. */

const COLUMN_LEFT = 80;
const NARROWEST_COLUMN = 600;
const COLUMN_MARGINS = 160;
const COLUMN_GAP = 24;
const GROWTH_GAP = 16;
/** Positions that differ by less are the same. */
const TOLERANCE = 0.5;
const MOST_PASSES = 500;

export function isFlowBlock(object: CanvasObject): boolean {
  if (isStroke(object)) return false;
  if (object.flow !== undefined) return object.flow;
  return Boolean(object.content?.texBlockId) && object.x === COLUMN_LEFT && object.width === NARROWEST_COLUMN;
}

export function flowColumnWidth(pageWidth: number): number {
  return Math.max(NARROWEST_COLUMN, Math.round(pageWidth) - COLUMN_MARGINS);
}

/** A block that was made from strokes and keeps them. */
export function isConvertedInkBlock(object: CanvasObject): boolean {
  const strokes = object.content?.inkStrokes;
  return !isStroke(object) && !isFlowBlock(object) && Array.isArray(strokes) && strokes.length > 0;
}

type CellOf = (object: CanvasObject) => string | null;

/** Moves everything in a section that begins at or below a line. The same list when nothing moved. */
export function shiftCellObjects(
  objects: CanvasObject[],
  {
    cellOf,
    cell,
    fromY,
    dy,
    except,
  }: { cellOf: CellOf; cell: string | null; fromY: number; dy: number; except?: ReadonlySet<string> },
): CanvasObject[] {
  const step = Math.round(dy);
  if (step === 0 || !Number.isFinite(fromY)) return objects;
  let moved = false;
  const next = objects.map((object) => {
    if (cellOf(object) !== cell || except?.has(object.id) || objectTop(object) < fromY - TOLERANCE) {
      return object;
    }
    moved = true;
    return { ...object, y: object.y + step };
  });
  return moved ? next : objects;
}

/**
 * Makes room below a block that has grown into what follows it: into what begins below `line`, which is the
 * block's own top unless it is given. The same list when nothing is in its way.
 */
export function pushDownAfterGrowth(
  objects: CanvasObject[],
  id: string,
  cellOf: CellOf,
  line?: number,
): CanvasObject[] {
  const grown = objects.find((object) => object.id === id);
  if (!grown || grown.hidden || isStroke(grown)) return objects;
  const cell = cellOf(grown);
  const first = (line ?? grown.y) - TOLERANCE;
  const bottom = grown.y + grown.height + GROWTH_GAP;
  const [left, right] = horizontalExtent(grown);
  let obstacle = Infinity;
  for (const object of objects) {
    if (object === grown || object.hidden || cellOf(object) !== cell) continue;
    const top = objectTop(object);
    if (top < first || top >= bottom - TOLERANCE || top >= obstacle) continue;
    const [otherLeft, otherRight] = horizontalExtent(object);
    if (otherRight > left && otherLeft < right) obstacle = top;
  }
  if (obstacle === Infinity) return objects;
  const dy = Math.ceil(bottom - obstacle);
  return dy <= 0
    ? objects
    : shiftCellObjects(objects, { cellOf, cell, fromY: obstacle, dy, except: new Set([id]) });
}

/**
 * Packs the flow blocks of every section again after some have changed their height.
 * `previousHeights` names those blocks. The same list when nothing changed.
 */
export function reflowFlowBlocks(
  objects: CanvasObject[],
  {
    cellOf,
    columnWidth,
    previousHeights,
  }: { cellOf: CellOf; columnWidth?: number; previousHeights?: ReadonlyMap<string, number> },
): CanvasObject[] {
  if (!objects.some(isFlowBlock)) return objects;
  let next = objects;
  const grown = objects
    .filter((object) => previousHeights?.has(object.id) && isFlowBlock(object))
    .map((object) => {
      const before = previousHeights?.get(object.id) ?? object.height;
      return { object, line: object.y + before, dy: object.height - before };
    })
    .sort((a, b) => b.line - a.line);
  for (const { object, line, dy } of grown) {
    const except = new Set([object.id]);
    next = shiftCellObjects(next, { cellOf, cell: cellOf(object), fromY: line, dy, except });
  }
  for (const cell of new Set(objects.filter(isFlowBlock).map(cellOf))) next = packColumn(next, cell, cellOf);
  return withColumnWidth(next, columnWidth);
}

function packColumn(objects: CanvasObject[], cell: string | null, cellOf: CellOf): CanvasObject[] {
  let next = objects;
  for (let pass = 0; pass < MOST_PASSES; pass += 1) {
    const packed = packOnce(next, cell, cellOf);
    if (packed === next) break;
    next = packed;
  }
  return next;
}

/** Closes or opens the first gap in a column that is not as it should be. */
function packOnce(objects: CanvasObject[], cell: string | null, cellOf: CellOf): CanvasObject[] {
  const column = objects
    .filter((object) => isFlowBlock(object) && cellOf(object) === cell)
    .sort((a, b) => a.y - b.y);
  for (const [index, block] of column.entries()) {
    const previous = column[index - 1];
    if (!previous) continue;
    const wanted = previous.y + previous.height + COLUMN_GAP;
    const dy = wanted - block.y;
    const above = new Set(column.slice(0, index).map((object) => object.id));
    if (dy > TOLERANCE) {
      return shiftCellObjects(objects, { cellOf, cell, fromY: block.y, dy: Math.ceil(dy), except: above });
    }
    if (dy >= -TOLERANCE) continue;
    // What lies between may close up only where it is hidden ink that a block replaced.
    const between = objects.filter((object) => {
      const top = objectTop(object);
      const isColumn = object === previous || object === block;
      return !isColumn && cellOf(object) === cell && top >= previous.y + previous.height && top < block.y;
    });
    if (between.length === 0 || between.some((object) => !object.hidden)) continue;
    for (const object of objects) if (object.hidden && cellOf(object) === cell) above.add(object.id);
    const closed = shiftCellObjects(objects, { cellOf, cell, fromY: block.y, dy, except: above });
    if (closed !== objects) return closed;
  }
  return objects;
}

function withColumnWidth(objects: CanvasObject[], columnWidth: number | undefined): CanvasObject[] {
  const column = columnWidth && columnWidth > 0 ? Math.round(columnWidth) : null;
  let changed = false;
  const next = objects.map((object) => {
    if (!isFlowBlock(object)) return object;
    const width = column === null || object.pinnedWidth ? object.width : column;
    if (object.flow === true && object.width === width) return object;
    changed = true;
    return { ...object, width, flow: true };
  });
  return changed ? next : objects;
}
