/** Work that a pane holds and the disk does not have yet. */
export type UnsavedWork = SelfSavingWork | AskedWork;

/** For panes that save by themselves a moment after each change: they are finished without a question. */
export interface SelfSavingWork {
  isDirty(): boolean;
  /** Writes what is left, now. Rejects with a sentence fit to show when that failed. */
  flush(): Promise<void>;
}

/** For panes that save when the user says so. */
export interface AskedWork {
  /** What the question calls it, such as the file's name. */
  name: string;
  isDirty(): boolean;
  /** Rejects with a sentence fit to show when it failed. */
  save(): Promise<void>;
}

interface Entry {
  read(): UnsavedWork;
  area: string | null;
}

const entries = new Set<Entry>();

/**
 * Makes known that there may be unsaved work, until the answered function is called. `area` is the tab
 * that it belongs to. Components use `useUnsavedWork`, which knows it.
 */
export function registerUnsaved(read: () => UnsavedWork, area: string | null = null): () => void {
  const entry = { read, area };
  entries.add(entry);
  return () => entries.delete(entry);
}

/** What is unsaved at this moment, in one tab or everywhere. */
export function unsavedWorks(area?: string): UnsavedWork[] {
  return [...entries]
    .filter((entry) => area === undefined || entry.area === area)
    .map((entry) => entry.read())
    .filter((work) => work.isDirty());
}

/** Starts writing everything that needs no question. */
export function flushAll(): void {
  for (const work of unsavedWorks()) {
    // A pane that could not save says so itself, and fails again when its tab is closed.
    if ("flush" in work) work.flush().catch(() => undefined);
  }
}
