import type { NotebookCell, SectionLevel } from "../notebooks";

/**
 * How a notebook's list of sections changes while no LaTeX document is linked: each rule takes the list
 * and answers as the bridge does, with the new list or why there is none.
 */
export type CellChange<Fields = object> =
  | ({ success: true; cells: NotebookCell[] } & Fields)
  | { success: false; error: string; refused?: true; cells?: undefined };

function refuse(error: string): { success: false; error: string } {
  return { success: false, error };
}

const GONE = "That cell is no longer there.";

const RANKS: Record<string, number> = { part: 0, chapter: 1, section: 2, subsection: 3, subsubsection: 4 };

/** How deep a level nests; −1 for sections that stay where they are. */
export function sectionRank(level: string | null | undefined): number {
  return RANKS[level ?? ""] ?? -1;
}

function numbered(cells: NotebookCell[]): NotebookCell[] {
  return cells.map((cell, index) => (cell.ordinal === index + 1 ? cell : { ...cell, ordinal: index + 1 }));
}

/** Without `after` the new section comes first. */
export function insertCell(
  cells: NotebookCell[],
  cell: { id: string; title?: string; level?: SectionLevel; notebookId?: string },
  after?: string | null,
): CellChange<{ level: SectionLevel }> {
  const place = after ? cells.findIndex((known) => known.id === after) + 1 : 0;
  if (after && place === 0) return refuse(GONE);
  const made: NotebookCell = {
    id: cell.id,
    notebookId: cell.notebookId,
    ordinal: place + 1,
    title: cell.title ?? "Untitled",
    level: cell.level ?? "section",
    collapsed: false,
  };
  return { success: true, cells: numbered(cells.toSpliced(place, 0, made)), level: made.level };
}

/** Into the section before, for the first one into the next. The canvas moves the objects. */
export function mergeCell(cells: NotebookCell[], id: string): CellChange<{ mergedIntoId: string }> {
  if (cells.length < 2) return refuse("There is only one cell — there is nothing to merge into.");
  const place = cells.findIndex((cell) => cell.id === id);
  const target = cells[place === 0 ? 1 : place - 1];
  if (place < 0 || !target) return refuse(GONE);
  return { success: true, cells: numbered(cells.toSpliced(place, 1)), mergedIntoId: target.id };
}

export function deleteCell(cells: NotebookCell[], id: string): CellChange {
  if (cells.length < 2) return refuse("This is the only cell — a notebook keeps at least one.");
  const place = cells.findIndex((cell) => cell.id === id);
  return place < 0 ? refuse(GONE) : { success: true, cells: numbered(cells.toSpliced(place, 1)) };
}

/** A named section is a heading, so one without a level becomes a section. */
export function renameCell(
  cells: NotebookCell[],
  id: string,
  title: string,
): CellChange<{ level: SectionLevel }> {
  const place = cells.findIndex((cell) => cell.id === id);
  const cell = cells[place];
  if (!cell) return refuse(GONE);
  const trimmed = title.trim();
  if (trimmed === "") return refuse("A cell needs a name.");
  const level = sectionRank(cell.level) < 0 ? "section" : cell.level;
  return { success: true, cells: cells.with(place, { ...cell, title: trimmed, level }), level };
}

export type CellMove =
  | { ok: true; order: string[]; moved: string[]; changed: boolean }
  | { ok: false; reason: string };

/**
 * Whether a section may move before another one, or to the end without one. Its subsections move
 * along, and it stays inside the section that it belongs to.
 */
export function checkCellMove(
  cells: Pick<NotebookCell, "id" | "title" | "level">[],
  id: string,
  before?: string | null,
): CellMove {
  const place = cells.findIndex((cell) => cell.id === id);
  const cell = cells[place];
  if (!cell) return { ok: false, reason: "That cell is not in this notebook." };
  const rank = sectionRank(cell.level);
  if (rank < 0) return { ok: false, reason: "The opening text and the bibliography stay where they are." };

  let end = place + 1;
  while (end < cells.length && sectionRank(cells[end]?.level) > rank) end += 1;
  const group = cells.slice(place, end);
  if (before && group.some((member) => member.id === before)) {
    return { ok: false, reason: "A cell cannot be dropped inside itself." };
  }

  const rest = cells.toSpliced(place, group.length);
  const drop = before ? rest.findIndex((other) => other.id === before) : rest.length;
  if (drop < 0) return { ok: false, reason: "That drop target is no longer there." };

  const parentBefore = (list: typeof cells, index: number): string | undefined =>
    list.slice(0, index).findLast((other) => sectionRank(other.level) < rank)?.id;
  if (parentBefore(cells, place) !== parentBefore(rest, drop)) {
    const name = cell.title || "this cell";
    return {
      ok: false,
      reason: `Moving ${name} there would make it part of a different section. Move the section it belongs to instead.`,
    };
  }
  const order = rest.toSpliced(drop, 0, ...group).map((member) => member.id);
  return {
    ok: true,
    order,
    moved: group.map((member) => member.id),
    changed: order.some((member, index) => member !== cells[index]?.id),
  };
}

export function reorderCell(
  cells: NotebookCell[],
  id: string,
  before?: string | null,
): CellChange<{ changed: boolean; moved?: string[] }> {
  const move = checkCellMove(cells, id, before);
  if (!move.ok) return { success: false, error: move.reason, refused: true };
  if (!move.changed) return { success: true, cells, changed: false };
  const byId = new Map(cells.map((cell) => [cell.id, cell]));
  const ordered = numbered(move.order.flatMap((member) => byId.get(member) ?? []));
  return { success: true, cells: ordered, changed: true, moved: move.moved };
}
