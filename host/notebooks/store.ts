import { createHash } from "node:crypto";
import { readdir, readFile, realpath, rename, stat } from "node:fs/promises";
import path from "node:path";
import type { CanvasObject, NotebookCell } from "../../bridge/notebooks";
import { writeNewFile } from "../files/newFile";
import { inOrder, writeWhole } from "../files/writeWhole";
import type { Home } from "../home";
import { readRecord, writeRecord } from "../records";
import { reasonOf } from "../sentence";
import { DamagedNotebook, StaleNotebook, UnusableNotebook } from "./faults";
import { addToJournal, clearJournal, readJournal } from "./journal";
import { NotebookPages, type Change } from "./pages";

/** What the host knows of a notebook beside its file. */
interface NotebookRecord {
  id: string;
  path: string;
  /** Names the file's state that `revision` belongs to. */
  stamp: string;
  revision: number;
  collapsed: string[];
}

/** A notebook in memory. */
interface OpenNotebook extends NotebookRecord {
  pages: NotebookPages;
  /** Set while changes wait in the journal for their way into the file. */
  folding?: NodeJS.Timeout;
  /** What the last writing took; long notebooks are written less often. */
  writingTime: number;
  /** Why the last attempt to bring the file up to date failed. */
  problem?: unknown;
  forgetting?: NodeJS.Timeout;
}

const FORGET_AFTER = 10 * 60_000;

export interface Saved {
  revision: number;
  filePath: string;
}

/**
 * The notebooks of one home folder. A small change is first written to a journal in the home folder,
 * which costs its own size, and soon after into the notebook's file. A journal that a crash left behind
 * is read again with its notebook.
 */
export class NotebookStore {
  private readonly open = new Map<string, OpenNotebook>();

  constructor(private readonly home: Home) {}

  async load(file: string): Promise<{ pages: NotebookPages; id: string; revision: number }> {
    return this.use(file, async (notebook) => notebook);
  }

  /** Rejects with `StaleNotebook` when the notebook is not in the state that `base` names. */
  async saveChange(file: string, id: string, base: number, change: Change): Promise<Saved> {
    return this.use(file, async (notebook) => {
      const fits = notebook.revision === base && (!id || notebook.id === id) && notebook.pages.fits(change);
      if (!fits) throw new StaleNotebook();
      await this.record(notebook, change);
      return { revision: notebook.revision, filePath: notebook.path };
    });
  }

  /** Replaces title and objects, and keeps what the page does not know of. */
  async saveWhole(
    file: string,
    id: string,
    given: { title: string; projectId?: string; objects: CanvasObject[]; base?: number },
  ): Promise<Saved> {
    const real = await realPathOf(file);
    return this.inTurn(real, async () => {
      const present = await this.readWhole(real, given.base !== undefined);
      const notebook = present ?? this.again(real, id, given.title);
      // Nothing can be lost in a file that is gone.
      if (present && given.base !== undefined && notebook.revision !== given.base) throw new StaleNotebook();
      if (id && notebook.id !== id) {
        throw new UnusableNotebook(
          "Another notebook is in this file now, so it was left as it is. Close this tab and open the file again.",
        );
      }
      // A crash from here on must not lay older changes over the newer file.
      if (notebook.folding || notebook.problem) await this.write(notebook);
      else await clearJournal(this.beside(notebook.id, "journal"));
      notebook.pages.apply({ title: given.title, projectId: given.projectId });
      notebook.pages.replaceObjects(given.objects);
      notebook.revision += 1;
      await this.writeOrForget(notebook);
      return { revision: notebook.revision, filePath: real };
    });
  }

  /** The sections of a notebook that a page has opened. */
  async cells(id: string): Promise<{ cells: NotebookCell[]; revision: number }> {
    return this.useById(id, async (notebook) => ({
      cells: cellsOf(notebook),
      revision: notebook.revision,
    }));
  }

  /** `work` answers the new list of sections, or the one it was given to leave it. */
  async changeCells<Answer extends { cells?: NotebookCell[] }>(
    id: string,
    work: (cells: NotebookCell[]) => Answer,
  ): Promise<Answer> {
    return this.useById(id, async (notebook) => {
      const cells = cellsOf(notebook);
      const answer = work(cells);
      if (answer.cells && answer.cells !== cells) {
        // Objects are untouched, so a page's next save of them still fits this state.
        await this.record(notebook, { cells: answer.cells }, notebook.revision);
      }
      return answer;
    });
  }

  /** Also finds the section of another open notebook, for pages that no longer know which one it is in. */
  async collapse(id: string, cellId: string, collapsed: boolean): Promise<boolean> {
    const holders = [...this.open.values()].filter((open) => cellsOf(open).some(({ id }) => id === cellId));
    // A copy's sections go by the same ids.
    const holder = holders.find((open) => open.id === id) ?? holders[0];
    return this.useById(holder?.id ?? id, async (notebook) => {
      if (!cellsOf(notebook).some((cell) => cell.id === cellId)) return false;
      const others = notebook.collapsed.filter((known) => known !== cellId);
      notebook.collapsed = collapsed ? [...others, cellId] : others;
      await this.remember(notebook);
      return true;
    });
  }

  /** Brings the files of all notebooks up to date. */
  async flush(): Promise<void> {
    await Promise.all([...this.open.keys()].map((real) => this.inTurn(real, () => this.fold(real))));
  }

  /** Finishes what a crash left in journals. */
  async recover(): Promise<void> {
    const folder = path.dirname(this.home.path("notebooks", "x"));
    for (const name of await readdir(folder)) {
      if (!name.endsWith(".journal")) continue;
      const record = await this.recordAt(path.join(folder, name.replace(/\.journal$/, ".json")));
      if (!record) continue;
      await this.use(record.path, async () => undefined).catch((error: unknown) =>
        this.home.log.write("notebooks", `"${record.path}" still has unwritten changes: ${String(error)}`),
      );
    }
  }

  private inTurn<Answer>(real: string, work: () => Promise<Answer>): Promise<Answer> {
    return inOrder(`notebook ${real}`, work);
  }

  private async use<Answer>(
    file: string,
    work: (notebook: OpenNotebook) => Promise<Answer>,
  ): Promise<Answer> {
    const real = await realPathOf(file);
    return this.inTurn(real, async () => work(await this.read(real)));
  }

  private async useById<Answer>(
    id: string,
    work: (notebook: OpenNotebook) => Promise<Answer>,
  ): Promise<Answer> {
    const open = [...this.open.values()].find((notebook) => notebook.id === id);
    const file = open?.path ?? (await this.recordAt(this.beside(id, "json")))?.path;
    if (!file) throw new UnusableNotebook("This notebook is not known here. Close it and open it again.");
    return this.use(file, work);
  }

  /** The notebook as the disk has it: from memory while the file is the one that was last seen. */
  private async read(real: string): Promise<OpenNotebook> {
    const known = this.open.get(real);
    const stamp = await stampOf(real);
    if (!stamp) throw new UnusableNotebook("This notebook's file is no longer in its folder.");
    if (known?.stamp === stamp) {
      this.keep(known);
      return known;
    }
    const pages = NotebookPages.parse(await readFile(real));
    const { id, record } = await this.identify(pages.id, real);
    // A copy's objects name the only section as the original does.
    if (pages.id && pages.id !== id && pages.cells.length === 0) pages.cells = [onlySection(pages.id)];
    pages.id = id;
    const journal = await readJournal(this.beside(id, "journal"));
    for (const entry of journal) pages.apply(entry);
    const last = Math.max(
      record?.revision ?? Date.now(),
      known?.revision ?? 0,
      ...journal.map((entry) => entry.revision),
    );
    const notebook: OpenNotebook = {
      id,
      path: real,
      stamp,
      revision: record?.stamp === stamp ? last : last + 1,
      collapsed: record?.collapsed ?? [],
      pages,
      writingTime: 0,
    };
    this.forget(known);
    // Where it was before it moved, there is nothing to find any more.
    for (const other of this.open.values()) if (other.id === id) this.forget(other);
    this.keep(notebook);
    if (record?.path !== real || record.stamp !== stamp) await this.remember(notebook);
    if (journal.length > 0) this.foldSoon(notebook);
    return notebook;
  }

  /** A copy of a notebook's file carries the same id; it gets one of its own. */
  private async identify(id: string, real: string): Promise<{ id: string; record: NotebookRecord | null }> {
    const record = id ? await this.recordAt(this.beside(id, "json")) : null;
    const isCopy = record !== null && record.path !== real && (await stampOf(record.path)) !== null;
    if (id && !isCopy) return { id, record };
    const own = `nb_${digestOf(real)}`;
    return { id: own, record: await this.recordAt(this.beside(own, "json")) };
  }

  /**
   * Null when there is no file, or none any more: a page that has the whole notebook may write it again where
   * another program has spoilt it. What is there instead is kept under another name.
   */
  private async readWhole(real: string, mayReplace: boolean): Promise<OpenNotebook | null> {
    if ((await stampOf(real)) === null) return null;
    try {
      return await this.read(real);
    } catch (error) {
      if (!mayReplace || !(error instanceof DamagedNotebook)) throw error;
      const { dir, name, ext } = path.parse(real);
      await writeNewFile(dir, `${name} (damaged)${ext}`, (free) => rename(real, free));
      return null;
    }
  }

  /** For a file that is not there, or not any more: then with the sections that it had. */
  private again(real: string, id: string, title: string): OpenNotebook {
    const known = this.open.get(real);
    if (known && (!id || known.id === id)) return known;
    this.forget(known);
    const own = id || `nb_${digestOf(real)}`;
    const pages = NotebookPages.empty(own, title);
    return { id: own, path: real, stamp: "", revision: Date.now(), collapsed: [], pages, writingTime: 0 };
  }

  private async record(
    notebook: OpenNotebook,
    change: Change,
    revision = notebook.revision + 1,
  ): Promise<void> {
    // While the file cannot be written, a save must say so, though the journal has the change.
    if (notebook.problem) await this.write(notebook);
    const journal = addToJournal(this.beside(notebook.id, "journal"), { revision, ...change });
    const isSafe = await journal.then(
      () => true,
      () => false,
    );
    notebook.pages.apply(change);
    notebook.revision = revision;
    if (isSafe) this.foldSoon(notebook);
    // A full home folder is no reason to keep a change from the notebook's own file.
    else await this.writeOrForget(notebook);
  }

  private foldSoon(notebook: OpenNotebook): void {
    notebook.folding ??= setTimeout(
      () => void this.inTurn(notebook.path, () => this.fold(notebook.path)),
      Math.min(20_000, Math.max(500, notebook.writingTime * 20)),
    );
  }

  private async fold(real: string): Promise<void> {
    const notebook = this.open.get(real);
    if (!notebook?.folding && !notebook?.problem) return;
    delete notebook.folding;
    try {
      // A file that was changed or moved meanwhile is read again first, with the journal over it.
      await this.write(await this.read(real));
    } catch (error) {
      notebook.problem = error;
      this.home.log.write("notebooks", `"${real}" could not be brought up to date: ${reasonOf(error)}`);
    }
  }

  /** Memory must not claim what no disk has: after a failure the next use reads the file and the journal. */
  private async writeOrForget(notebook: OpenNotebook): Promise<void> {
    try {
      await this.write(notebook);
    } catch (error) {
      this.forget(notebook);
      throw error;
    }
  }

  private async write(notebook: OpenNotebook): Promise<void> {
    const started = performance.now();
    await writeWhole(notebook.path, notebook.pages.toText());
    notebook.writingTime = performance.now() - started;
    notebook.stamp = (await stampOf(notebook.path)) ?? "";
    clearTimeout(notebook.folding);
    delete notebook.folding;
    delete notebook.problem;
    this.keep(notebook);
    await clearJournal(this.beside(notebook.id, "journal"));
    // Without it the notebook is only read anew the next time.
    await this.remember(notebook).catch((error: unknown) =>
      this.home.log.write("notebooks", `The home folder could not be written: ${reasonOf(error)}`),
    );
  }

  private keep(notebook: OpenNotebook): void {
    this.open.set(notebook.path, notebook);
    clearTimeout(notebook.forgetting);
    notebook.forgetting = setTimeout(
      () => void this.inTurn(notebook.path, async () => this.forget(notebook)),
      FORGET_AFTER,
    ).unref();
  }

  private forget(notebook: OpenNotebook | undefined): void {
    if (!notebook) return;
    clearTimeout(notebook.folding);
    clearTimeout(notebook.forgetting);
    if (this.open.get(notebook.path) === notebook) this.open.delete(notebook.path);
  }

  private remember({ id, path, stamp, revision, collapsed }: OpenNotebook): Promise<void> {
    return writeRecord(this.beside(id, "json"), { id, path, stamp, revision, collapsed });
  }

  private async recordAt(file: string): Promise<NotebookRecord | null> {
    // Without its record a notebook only forgets which sections were collapsed.
    return (await readRecord(file).catch(() => null)) as NotebookRecord | null;
  }

  private beside(id: string, ending: "json" | "journal"): string {
    return this.home.path("notebooks", `${digestOf(id)}.${ending}`);
  }
}

function cellsOf({ id, pages, collapsed }: OpenNotebook): NotebookCell[] {
  // Without a section, positions would be read as those of the whole page, so there is always one.
  const cells = pages.cells.length > 0 ? pages.cells : [onlySection(id)];
  return cells.map((cell) => ({ ...cell, notebookId: id, collapsed: collapsed.includes(cell.id) }));
}

function onlySection(id: string): NotebookCell {
  return {
    id: `cell_${digestOf(id).slice(0, 12)}`,
    ordinal: 1,
    title: null,
    level: "none",
    collapsed: false,
  };
}

function digestOf(text: string): string {
  return createHash("sha256").update(text).digest("hex").slice(0, 24);
}

/** One notebook has one path here, however the page spells it. */
async function realPathOf(file: string): Promise<string> {
  const full = path.resolve(file);
  return realpath(full).catch(async () =>
    path.join(await realpath(path.dirname(full)).catch(() => path.dirname(full)), path.basename(full)),
  );
}

/** Differs whenever the file was written again; null when there is none. */
async function stampOf(real: string): Promise<string | null> {
  const about = await stat(real).catch((error: NodeJS.ErrnoException) => {
    if (error.code === "ENOENT" || error.code === "ENOTDIR") return null;
    throw error;
  });
  return about && `${about.mtimeMs} ${about.size} ${about.ino}`;
}
