import type { NotebookCell } from "../../../bridge/notebooks";
import type { Outcome } from "../../../bridge/outcome";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { confirmAction } from "../../shared/dialogs";
import { objectTop } from "../model/bounds";
import {
  bodyTopOf,
  cellAtPageY,
  isPlainPage,
  layoutCells,
  moveObjectsToCell,
  normalizeCells,
  resolveObjectCell,
} from "../model/cells";
import type { Canvas } from "./canvas";
import { watchLostSections } from "./lostSections";
import type { ListChange } from "./objectList";

/**
 * What a user does to whole sections. The host owns their list: each operation asks it, takes the list
 * that it answers, and moves the objects to match.
 */
export interface Sections {
  /** Rejects when they cannot be read: without them nothing would stand in its place. */
  load(): Promise<void>;
  /** Takes the sections as they are by now. Answers the revision of the notebook's objects. */
  refresh(): Promise<number | undefined>;
  /** After a section, or first without one. */
  insert(after: string | null): Promise<void>;
  /** With the one above. */
  merge(id: string): Promise<void>;
  rename(id: string, title: string): Promise<void>;
  /** Before another one, or to the end. */
  move(id: string, before: string | null): Promise<void>;
  toggleCollapsed(id: string): void;
  /**
   * What is put below a collapsed last section belongs to it and would vanish in it. This opens it, keeps
   * the free page in view, and answers how far that has moved down on the page.
   */
  openAt(y: number): number;
  remove(id: string): Promise<void>;
  /** The section that is worked in has room to write on. */
  activate(id: string): void;
  /** To the section above (−1) or below (1). */
  moveSelection(direction: -1 | 1): void;
}

type Answer<Fields> = Outcome<{ cells?: NotebookCell[] } & Fields>;

export function createSections({
  store,
  objects,
  viewport,
  showStatus,
  whileBusy,
}: Pick<Canvas, "store" | "objects" | "viewport" | "showStatus" | "whileBusy">): Sections {
  const notebookId = (): string => store.getState().notebookId;

  /** Objects that name no section belong to the first one, which may soon be another. */
  function nameFirstSection(): void {
    const { cells, objects: list } = store.getState();
    const cellId = cells[0]?.id;
    if (!cellId || list.every((object) => object.cellId)) return;
    objects.rewrite((old) => old.map((object) => (object.cellId ? object : { ...object, cellId })));
  }

  /** The headers of a page that is divided for the first time would cover what stands at its very top. */
  function belowHeader(): (() => ListChange) | undefined {
    const { cells, objects: list } = store.getState();
    const top = isPlainPage(cells)
      ? list.reduce((least, object) => Math.min(least, objectTop(object)), 0)
      : 0;
    const down = Math.ceil(-top);
    return down > 0 ? () => (now) => now.map((object) => ({ ...object, y: object.y + down })) : undefined;
  }

  /** `change` is what the objects become together with the new list of sections. */
  async function ask<Fields>(
    verb: string,
    call: () => Promise<Answer<Fields>> | undefined,
    change?: (answer: Answer<Fields> & { success: true }) => ListChange,
  ): Promise<(Answer<Fields> & { success: true }) | null> {
    nameFirstSection();
    return whileBusy("sections", async () => {
      try {
        const answer = await call();
        const { cells } = answer ?? {};
        if (cells) objects.setCells(normalizeCells(cells), answer?.success ? change?.(answer) : undefined);
        if (answer?.success) return answer;
        showStatus(answer?.error || `Could not ${verb}.`);
      } catch (error) {
        showStatus(messageOf(error) || `Could not ${verb}.`);
      }
      return null;
    });
  }

  const lost = watchLostSections({ store, objects, showStatus }, async ({ cell, after }) => {
    const { title, level } = cell;
    const request = { notebookId: notebookId(), afterCellId: after, title: title ?? undefined, level };
    const answer = await ask("bring that section back", () => bridge().notebookCellsInsert?.(request));
    return answer?.cellId ?? null;
  });

  const sections: Sections = {
    async load() {
      const answer = await bridge().notebookCellsList?.({ notebookId: notebookId() });
      if (answer && !answer.success) throw new Error(answer.error);
      objects.setCells(normalizeCells(answer?.cells ?? []));
    },
    async refresh() {
      const answer = await bridge().notebookCellsList?.({ notebookId: notebookId() });
      if (!answer?.success) return undefined;
      const { cells } = store.getState();
      const isCollapsed = new Map(cells.map((cell) => [cell.id, cell.collapsed]));
      const now = normalizeCells(answer.cells).map((cell) => ({
        ...cell,
        collapsed: isCollapsed.get(cell.id) ?? cell.collapsed,
      }));
      if (JSON.stringify(now) !== JSON.stringify(cells)) objects.setCells(now);
      return answer.revision;
    },
    async insert(after) {
      const answer = await ask(
        "add a section",
        () => bridge().notebookCellsInsert?.({ notebookId: notebookId(), afterCellId: after }),
        belowHeader(),
      );
      if (!answer) return;
      objects.setActiveCell(answer.cellId);
      showStatus("Added a section. Rename it from its header.");
    },
    async merge(id) {
      const isGone = lost.remember(id);
      const { cells, objects: list, activeCellId } = store.getState();
      // What a collapsed section hides keeps its place too.
      const opened = cells.map((cell) => ({ ...cell, collapsed: false }));
      const layout = layoutCells(opened, list, activeCellId);
      const answer = await ask(
        "merge that section",
        () => bridge().notebookCellsMerge?.({ notebookId: notebookId(), cellId: id }),
        ({ mergedIntoId }) =>
          (now) =>
            layout ? moveObjectsToCell(layout, now, id, mergedIntoId) : now,
      );
      if (answer) isGone();
    },
    async rename(id, title) {
      const cell = store.getState().cells.find((known) => known.id === id);
      if (!cell || (cell.title ?? "") === title.trim()) return;
      await ask(
        "rename that section",
        () => bridge().notebookCellsRename?.({ notebookId: notebookId(), cellId: id, title }),
        belowHeader(),
      );
    },
    async move(id, before) {
      if (id === before) return;
      await ask("move that section", () =>
        bridge().notebookCellsReorder?.({ notebookId: notebookId(), cellId: id, beforeCellId: before }),
      );
    },
    toggleCollapsed(id) {
      const { cells } = store.getState();
      const collapsed = cells.find((cell) => cell.id === id)?.collapsed !== true;
      objects.setCells(cells.map((cell) => (cell.id === id ? { ...cell, collapsed } : cell)));
      bridge()
        .notebookCellsCollapse?.({ notebookId: notebookId(), cellId: id, collapsed })
        .catch(() => undefined);
    },
    openAt(y) {
      const cell = cellAtPageY(store.getState().layout, y);
      if (!cell?.collapsed) return 0;
      const end = (): number => store.getState().layout?.totalHeight ?? 0;
      const before = end();
      viewport.keepInPlace(end, () => {
        // Its extra room would lie between what it holds and what comes now.
        if (store.getState().activeCellId === cell.id) objects.setActiveCell(null);
        sections.toggleCollapsed(cell.id);
      });
      return end() - before;
    },
    async remove(id) {
      const { cells, objects: list } = store.getState();
      const cell = cells.find((known) => known.id === id);
      if (!cell) return;
      const isIn = (cellId: string | null | undefined): boolean =>
        resolveObjectCell(cells, cellId).cell?.id === id;
      const count = list.filter((object) => isIn(object.cellId)).length;
      const name = cell.title ?? `Cell ${cell.ordinal}`;
      const question = `Delete "${name}" and ${count} item${count === 1 ? "" : "s"} on the canvas?\n\nThis cannot be undone from the file, only with Ctrl+Z.`;
      if (!(await confirmAction(question, "Delete", { danger: true }))) return;
      const isGone = lost.remember(id);
      const answer = await ask(
        "delete that section",
        () => bridge().notebookCellsDelete?.({ notebookId: notebookId(), cellId: id }),
        () => (now) => now.filter((object) => !isIn(object.cellId)),
      );
      if (!answer) return;
      isGone();
      showStatus(`Deleted "${name}".`);
    },
    activate(id) {
      const top = (): number => bodyTopOf(store.getState().layout, id);
      if (store.getState().activeCellId !== id) viewport.keepInPlace(top, () => objects.setActiveCell(id));
    },
    moveSelection(direction) {
      const { cells, selection } = store.getState();
      const targets = new Map<string, string>();
      for (const id of selection) {
        const own = resolveObjectCell(cells, objects.byId.get(id)?.cellId).cell;
        const target = own && cells[cells.indexOf(own) + direction];
        if (!target) {
          showStatus(direction < 0 ? "Already in the first cell." : "Already in the last cell.");
          return;
        }
        targets.set(id, target.id);
      }
      objects.recordSectionStep((list) =>
        list.map((object) => {
          const cellId = targets.get(object.id);
          return cellId ? { ...object, cellId, y: Math.max(0, object.y) } : object;
        }),
      );
      const first = selection[0] === undefined ? undefined : targets.get(selection[0]);
      if (first) objects.setActiveCell(first);
    },
  };
  return sections;
}
