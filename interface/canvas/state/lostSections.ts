import type { NotebookCell } from "../../../bridge/notebooks";
import type { Canvas } from "./canvas";

/** Another window first takes a section away and a moment later saves where its objects went. */
const PATIENCE = 4000;

interface LostSection {
  cell: NotebookCell;
  after: string | null;
}

/**
 * Follows objects whose section is gone. Sections that this window took away come back when undo has
 * brought their objects back; of others the status line tells.
 */
export function watchLostSections(
  { store, objects, showStatus }: Pick<Canvas, "store" | "objects" | "showStatus">,
  /** Makes a section anew and answers its id. */
  insertAgain: (section: LostSection) => Promise<string | null>,
): { remember(id: string): () => void } {
  const removed = new Map<string, LostSection>();
  let reported = "";
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function bringBack(id: string): Promise<void> {
    const section = removed.get(id);
    if (!section) return;
    removed.delete(id);
    const now = await insertAgain(section);
    if (now === null) return;
    for (const other of removed.values()) if (other.after === id) other.after = now;
    objects.rewrite((list) =>
      list.map((object) => (object.cellId === id ? { ...object, cellId: now } : object)),
    );
  }

  store.subscribe(({ layout }, before) => {
    if (!layout || layout === before.layout) return;
    const count = layout.orphaned.length;
    const lost = new Set(layout.orphaned.map((id) => objects.byId.get(id)?.cellId ?? ""));
    if ([...lost].some((id) => removed.has(id))) {
      for (const id of lost) void bringBack(id);
      return;
    }
    const seen = count > 0 ? `${count} ${layout.cells.length}` : "";
    if (seen === reported) return;
    reported = seen;
    clearTimeout(timer);
    if (count > 0) timer = setTimeout(() => report(count), PATIENCE);
  });

  function report(count: number): void {
    showStatus(
      `${count} item${count === 1 ? "" : "s"} on this page name a section this notebook no longer has, so they are being shown in the last one. Nothing is lost — drag them where they belong, or reconnect the notebook to bring its sections back.`,
    );
  }

  return {
    /** Call it before the section goes, and the answer once it is gone. */
    remember(id) {
      const { cells } = store.getState();
      const place = cells.findIndex((cell) => cell.id === id);
      const cell = cells[place];
      return () => {
        if (cell) removed.set(id, { cell, after: cells[place - 1]?.id ?? null });
      };
    },
  };
}
