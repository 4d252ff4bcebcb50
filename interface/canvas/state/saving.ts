import type { CanvasObject, NotebookRecord } from "../../../bridge/notebooks";
import type { Outcome } from "../../../bridge/outcome";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { completeObjects } from "../model/completing";
import { differenceOf } from "../model/difference";
import { applyOutsideChange, keptBeside, knownAfterSending, outsideChange } from "../model/merge";
import { roundStrokePoints } from "../model/rounding";
import type { Canvas } from "./canvas";

const SHORTEST_PAUSE = 1500;
const LONGEST_PAUSE = 8000;
const LOOK_AGAIN = 400;
/** However long a gesture lasts, changes older than this are saved. */
const LONGEST_WAIT = 30_000;
const MOST_CONFLICTS = 5;

const NOT_SAVED = "Could not save this notebook.";
const OTHER_NOTEBOOK =
  "Another notebook is in this file now, so it was left as it is. Close this tab and open the file again.";

const BOTH_KEPT =
  "A text that you changed here was changed elsewhere too. Both are kept, side by side: delete the one you don't need.";

/** What the file held when it was last read or written. */
interface Saved {
  objects: CanvasObject[];
  title: string;
  /** Missing when the host does not count them; then the whole notebook is saved. */
  revision?: number;
}

/** Reads a notebook once and writes what changes, a moment after each change. */
export interface Saving {
  /** Answers whether there is a notebook to work on. */
  load(): Promise<boolean>;
  isDirty(): boolean;
  /** Writes what is left, now. Rejects with the reason when it failed. */
  save(): Promise<void>;
  /** Takes over what the file holds, unless this window knows that revision. */
  catchUp(revision: number): Promise<void>;
  close(): void;
}

export function createSaving({
  place,
  store,
  objects,
  pointer,
}: Pick<Canvas, "place" | "store" | "objects" | "pointer">): Saving {
  const { filePath } = place;
  let saved: Saved | null = null;
  /** What needs no saving although the file may hold it in another form. */
  let clean: { objects: CanvasObject[]; title: string } | null = null;
  let savesAll = false;
  /** What was sent and not answered, as when the host ended: nobody knows whether the file has it. */
  let unanswered: CanvasObject[][] = [];
  let running: Promise<void> | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let lastDuration = 0;
  /** When the oldest change was made that no save has taken up. */
  let unsavedSince: number | null = null;
  let isClosed = false;

  const isDirty = (): boolean => {
    const { phase, objects: list, title } = store.getState();
    return phase === "ready" && filePath !== "" && (clean?.objects !== list || clean.title !== title);
  };

  const unsavedFor = (): number => Date.now() - (unsavedSince ?? Date.now());

  function schedule(pause: number): void {
    clearTimeout(timer);
    timer = setTimeout(() => {
      const isWriting = pointer.id !== null && unsavedFor() < LONGEST_WAIT;
      if (isWriting) schedule(LOOK_AGAIN);
      // The save state shows the reason, and the next try follows by itself.
      else save().catch(() => undefined);
    }, pause);
  }

  const unsubscribe = store.subscribe((state, before) => {
    if (state.objects === before.objects && state.title === before.title) return;
    if (!isDirty()) return;
    unsavedSince ??= Date.now();
    const pause = Math.min(LONGEST_PAUSE, Math.max(SHORTEST_PAUSE, 8 * lastDuration));
    // Who writes without a pause is saved too.
    schedule(Math.min(pause, Math.max(0, LONGEST_PAUSE - unsavedFor())));
  });

  /** One save at a time; whoever asks meanwhile gets the next one, with everything up to then. */
  async function save(): Promise<void> {
    clearTimeout(timer);
    if (running) {
      await running.catch(() => undefined);
      return save();
    }
    unsavedSince = null;
    if (!isDirty()) return;
    running = saveOnce().finally(() => {
      running = null;
    });
    return running;
  }

  async function saveOnce(): Promise<void> {
    const start = performance.now();
    store.setState({ isSaving: true, problem: "" });
    try {
      for (let tries = 0; !(await write()); tries += 1) {
        if (tries >= MOST_CONFLICTS) throw new Error(NOT_SAVED);
        await takeOver();
      }
      savesAll = false;
      store.setState({ savedAt: Date.now() });
    } catch (error) {
      savesAll = true;
      if (!isClosed) schedule(LONGEST_PAUSE);
      store.setState({ problem: messageOf(error) });
      throw error;
    } finally {
      lastDuration = performance.now() - start;
      store.setState({ isSaving: false });
    }
  }

  /** Answers false when the file has moved on since this window last agreed with it. */
  async function write(): Promise<boolean> {
    const { objects: list, title, notebookId } = store.getState();
    const request = { notebookId, filePath, title, projectId: place.projectId };
    const { notebookSave, notebookSaveDelta } = bridge();
    let answer: Outcome<{ revision: number; stale?: boolean }> | undefined;
    const earlier = unanswered;
    unanswered = [...earlier, list];
    if (saved?.revision !== undefined && notebookSaveDelta && !savesAll) {
      const { removed, added, keepsOrder } = differenceOf(saved.objects, list);
      const stays = new Set(added.map((object) => object.id));
      const contents = new Map(removed.map((object) => [object.id, object.content]));
      answer = await notebookSaveDelta({
        ...request,
        baseRevision: saved.revision,
        ...(keepsOrder ? {} : { order: list.map((object) => object.id) }),
        // JSON leaves out what is undefined: what was only moved goes without its content.
        changed: added.map((object) =>
          contents.get(object.id) === object.content ? { ...object, content: undefined } : object,
        ),
        removed: removed.flatMap(({ id }) => (stays.has(id) ? [] : [id])),
      });
    } else {
      answer = await notebookSave?.({ ...request, objects: list, baseRevision: saved?.revision });
    }
    // A refusal says nothing of what was sent before.
    unanswered = answer?.success ? [] : earlier;
    if (!answer?.success) {
      if (answer?.stale) return false;
      throw new Error(answer?.error || NOT_SAVED);
    }
    saved = { objects: list, title, revision: answer.revision };
    clean = { objects: list, title };
    return true;
  }

  /** Brings what another window has saved under this window's own changes. */
  async function takeOver(): Promise<void> {
    const answer = await bridge().notebookLoad?.({ filePath });
    if (!answer?.success) throw new Error(answer?.error || NOT_SAVED);
    const { data, revision } = answer;
    if (data.id && data.id !== store.getState().notebookId) throw new Error(OTHER_NOTEBOOK);
    const known = unanswered.reduce(
      (before, sent) => knownAfterSending(before, sent, data.objects),
      saved?.objects ?? [],
    );
    unanswered = [];
    const change = outsideChange(known, completeObjects(data.objects));
    const wasDirty = isDirty();
    const kept = keptBeside(store.getState().objects, change);
    objects.rewrite((list) => [...applyOutsideChange(list, change), ...kept]);
    if (kept.length > 0) store.setState({ status: BOTH_KEPT });
    if (store.getState().title === saved?.title) store.setState({ title: data.title });
    saved = { objects: change.now, title: data.title, revision };
    const { objects: list, title } = store.getState();
    if (!wasDirty) clean = { objects: list, title };
  }

  async function catchUp(revision: number): Promise<void> {
    if (running) {
      await running.catch(() => undefined);
      return catchUp(revision);
    }
    if (isClosed || store.getState().phase !== "ready" || revision <= (saved?.revision ?? Infinity)) return;
    running = takeOver().finally(() => {
      running = null;
    });
    return running;
  }

  function putInPlace(record: NotebookRecord, revision: number | undefined): void {
    const title = record.title || "Untitled Notebook";
    const list = roundStrokePoints(completeObjects(record.objects ?? []));
    saved = { objects: record.objects ?? [], title, revision };
    clean = { objects: list, title };
    store.setState({ title, notebookId: record.id || `nb_${Date.now()}` });
    objects.start(list);
  }

  return {
    async load() {
      const { notebookLoad } = bridge();
      if (!notebookLoad || filePath === "") return true;
      try {
        const answer = await notebookLoad({ filePath });
        if (!answer.success) throw new Error(answer.error);
        putInPlace(answer.data, answer.revision);
        return true;
      } catch (error) {
        console.error("[ResearchCanvas] Notebook load failed:", error);
        store.setState({ phase: "failed", problem: messageOf(error) });
        return false;
      }
    },
    isDirty: () => isDirty() || running !== null,
    save,
    catchUp,
    close() {
      isClosed = true;
      clearTimeout(timer);
      unsubscribe();
      // Whoever closes the tab has waited for this already; nothing else may be lost either.
      if (isDirty()) save().catch(() => undefined);
    },
  };
}
