import type { NotebookCell, SectionLevel } from "../../../bridge/notebooks";
import type { CanvasObject } from "./objects";

export type { NotebookCell };

export const headerHeight = 40;
const SMALLEST_BODY = 220;
const SPACE_BELOW = 48;
const ACTIVE_EXTRA = 600;

/** One section with its place on the page. */
export interface LaidOutCell extends NotebookCell {
  /** Of the header, from the page's top. */
  top: number;
  bodyTop: number;
  bodyHeight: number;
  height: number;
  /** How far its header is indented, in steps. */
  depth: number;
}

export interface NotebookLayout {
  cells: LaidOutCell[];
  totalHeight: number;
  /** Objects whose section is gone; they stand in the last one. */
  orphaned: string[];
}

const LEVELS: ReadonlySet<string> = new Set<SectionLevel>([
  "part",
  "chapter",
  "section",
  "subsection",
  "subsubsection",
  "none",
]);
const DEPTHS: Partial<Record<SectionLevel, number>> = { subsection: 1, subsubsection: 2 };

/** The host's sections in order, numbered from 1 and with every field set. */
export function normalizeCells(cells: readonly Partial<NotebookCell>[]): NotebookCell[] {
  return cells
    .flatMap((cell) => (cell.id ? [{ ...cell, id: cell.id }] : []))
    .sort((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0))
    .map((cell, index) => ({
      id: cell.id,
      ordinal: index + 1,
      title: cell.title ?? null,
      level: LEVELS.has(cell.level ?? "") ? (cell.level as SectionLevel) : "section",
      collapsed: cell.collapsed === true,
    }));
}

/** A notebook that nobody has divided is a page: nothing frames it or stays on top of it. */
export function isPlainPage([first, ...others]: readonly Pick<NotebookCell, "title">[]): boolean {
  return first !== undefined && others.length === 0 && !first.title;
}

/**
 * The section that an object belongs to: the first one without a `cellId`, the last one when its own
 * is gone. Null when the notebook has no sections.
 */
export function resolveObjectCell<Cell extends { id: string }>(
  cells: readonly Cell[],
  cellId: string | null | undefined,
): { cell: Cell | null; isOrphan: boolean } {
  const first = cells[0] ?? null;
  if (first === null || !cellId) return { cell: first, isOrphan: false };
  const own = cells.find((cell) => cell.id === cellId);
  return own ? { cell: own, isOrphan: false } : { cell: cells.at(-1) ?? null, isOrphan: true };
}

/** Stacks the sections. The objects are in section form. Null when the notebook has no sections. */
export function layoutCells(
  cells: readonly NotebookCell[],
  objects: readonly CanvasObject[],
  activeCellId: string | null,
): NotebookLayout | null {
  const first = cells[0];
  const last = cells.at(-1);
  if (!first || !last) return null;
  const bottoms = new Map(cells.map((cell) => [cell.id, 0]));
  const orphaned: string[] = [];
  for (const object of objects) {
    let id = object.cellId || first.id;
    if (!bottoms.has(id)) {
      orphaned.push(object.id);
      id = last.id;
    }
    const bottom = object.hidden ? 0 : object.y + object.height;
    if (bottom > (bottoms.get(id) ?? 0)) bottoms.set(id, bottom);
  }
  let top = 0;
  const laidOut = cells.map((cell): LaidOutCell => {
    const room = Math.max(SMALLEST_BODY, (bottoms.get(cell.id) ?? 0) + SPACE_BELOW);
    const bodyHeight = cell.collapsed ? 0 : room + (cell.id === activeCellId ? ACTIVE_EXTRA : 0);
    const height = headerHeight + bodyHeight;
    const placed = {
      ...cell,
      top,
      bodyTop: top + headerHeight,
      bodyHeight,
      height,
      depth: DEPTHS[cell.level] ?? 0,
    };
    top += height;
    return placed;
  });
  return { cells: laidOut, totalHeight: top, orphaned };
}

/** The section whose band holds a page position; the last one below them all. */
export function cellAtPageY(layout: NotebookLayout | null, y: number): LaidOutCell | null {
  return layout?.cells.find((cell) => cell.top + cell.height > y) ?? layout?.cells.at(-1) ?? null;
}

/** How far a section's body lies below the page's top; 0 without sections. */
export function bodyTopOf(layout: NotebookLayout | null, cellId: string | null | undefined): number {
  return layout ? (resolveObjectCell(layout.cells, cellId).cell?.bodyTop ?? 0) : 0;
}

/** Gives every object of one section to another one, at the same place on the page. */
export function moveObjectsToCell(
  layout: NotebookLayout,
  objects: CanvasObject[],
  fromId: string,
  toId: string,
): CanvasObject[] {
  const from = layout.cells.find((cell) => cell.id === fromId);
  const to = layout.cells.find((cell) => cell.id === toId);
  if (!from || !to) return objects;
  return objects.map((object) =>
    resolveObjectCell(layout.cells, object.cellId).cell === from
      ? { ...object, cellId: toId, y: object.y + from.bodyTop - to.bodyTop }
      : object,
  );
}
