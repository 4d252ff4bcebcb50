import { createHash, randomUUID } from "node:crypto";
import { createReadStream } from "node:fs";
import { copyFile, readdir, readFile, rm } from "node:fs/promises";
import path from "node:path";
import { pipeline } from "node:stream/promises";
import { inOrder } from "../../files/writeWhole";
import type { Home } from "../../home";
import { readRecord, writeRecord } from "../../records";

/** What the assistant did to one file, until the user was at work on it. */
export interface FileChange {
  turn: number;
  path: string;
  /** The copy of the file as it was before; null when the assistant made the file. */
  before: string | null;
  /** The digest of what the assistant left there; null when it left nothing. Absent after a crash. */
  after?: string | null;
}

/** Programs note in a file what they change. Its name says for which turn. */
const LOG = /^python-(\d+)-[0-9a-f-]{36}$/;
/** Of programs that are still at work. */
const openLogs = new Set<string>();

/**
 * Keeps the files of a conversation as they were before the assistant changed them, in the host's own
 * folder. The user's version control has no part in it.
 */
export class ConversationChanges {
  private readonly folder: string;

  constructor(home: Home, chatId: string) {
    const name = createHash("sha256").update(chatId).digest("hex").slice(0, 24);
    this.folder = path.dirname(home.path("rewind", name, "changes.json"));
  }

  /** Rejects when the record was damaged once: it may not name all files any more. */
  async allForSure(): Promise<FileChange[]> {
    const names = await readdir(this.folder).catch((): string[] => []);
    if (names.some((name) => name.startsWith("changes.json.damaged"))) {
      throw new Error("The record of the assistant's changes was damaged.");
    }
    return this.all();
  }

  async all(): Promise<FileChange[]> {
    for (const log of await readdir(this.folder).catch((): string[] => [])) {
      // Its program ended together with the host, so nobody has taken over what it noted.
      const turn = LOG.exec(log)?.[1];
      if (turn !== undefined && !openLogs.has(log)) await this.takeOver(Number(turn), log);
    }
    return this.read();
  }

  private async read(): Promise<FileChange[]> {
    return ((await readRecord(this.listFile)) as FileChange[] | null) ?? [];
  }

  copyPath(name: string): string {
    return path.join(this.folder, name);
  }

  /**
   * Lets a program note which files it changes, with copies from before, in a file of the given name beside
   * those copies. Answers what to call when it has ended: the files that are others now.
   */
  openLog(turn: number): { name: string; folder: string; close(): Promise<string[] | null> } {
    const name = `python-${turn}-${randomUUID()}`;
    openLogs.add(name);
    return {
      name,
      folder: this.folder,
      close: async () => {
        const files = await this.takeOver(turn, name);
        openLogs.delete(name);
        const changed: string[] = [];
        for (const file of files ?? []) if (await this.finish(turn, file)) changed.push(file);
        return files && changed;
      },
    };
  }

  /** Answers the files that a log names; null when it was never begun. */
  private async takeOver(turn: number, log: string): Promise<string[] | null> {
    const noted = await readFile(this.copyPath(log), "utf8").catch(() => null);
    if (noted === null) return null;
    // A last line without an end was cut off.
    const entries = noted
      .split("\n")
      .slice(0, -1)
      .map((line) => JSON.parse(line) as { path: string; copy: string | null });
    for (const { path: file, copy } of entries) await this.add(turn, file, copy);
    await rm(this.copyPath(log), { force: true });
    return entries.map((entry) => entry.path);
  }

  /** Call before a file changes, and what it answers after that: whether the file is another now. */
  async keep(turn: number, file: string): Promise<() => Promise<boolean>> {
    const name = randomUUID();
    const isThere = await copyFile(file, this.copyPath(name)).then(
      () => true,
      (error: NodeJS.ErrnoException) => {
        if (error.code === "ENOENT") return false;
        throw error;
      },
    );
    await this.add(turn, file, isThere ? name : null);
    return () => this.finish(turn, file);
  }

  private async add(turn: number, file: string, before: string | null): Promise<void> {
    const last = (await this.read()).findLast((change) => change.path === file);
    // In the same turn the assistant goes on with what it has left there, of which no copy is needed.
    if (last?.turn === turn && last.after === (await this.digestOfCopy(before))) {
      if (before) await rm(this.copyPath(before));
    } else {
      await this.update((changes) => [...changes, { turn, path: file, before }]);
    }
  }

  private async finish(turn: number, file: string): Promise<boolean> {
    const after = await digestOf(file);
    const all = await this.read();
    const index = all.findLastIndex((change) => change.turn === turn && change.path === file);
    const change = all[index];
    if (!change) return false;
    const isChanged = after !== (await this.digestOfCopy(change.before));
    const rest = isChanged ? [{ ...change, after }] : [];
    await this.update((changes) => changes.toSpliced(index, 1, ...rest));
    return isChanged;
  }

  private async digestOfCopy(name: string | null): Promise<string | null> {
    return name && digestOf(this.copyPath(name));
  }

  update(work: (changes: FileChange[]) => FileChange[]): Promise<void> {
    return inOrder(`changes in ${this.folder}`, async () => {
      await writeRecord(this.listFile, work(await this.read()));
    });
  }

  /** Removes the copies that no change needs any more. */
  async tidy(): Promise<void> {
    const needed = new Set((await this.all()).map((change) => change.before));
    const isFree = (name: string): boolean =>
      !needed.has(name) &&
      !name.startsWith("changes.json") &&
      ![...openLogs].some((log) => name.startsWith(log));
    const free = (await readdir(this.folder)).filter(isFree);
    await Promise.all(free.map((name) => rm(this.copyPath(name), { force: true })));
  }

  remove(): Promise<void> {
    return rm(this.folder, { recursive: true, force: true });
  }

  private get listFile(): string {
    return path.join(this.folder, "changes.json");
  }
}

/** Null when there is no such file. */
export async function digestOf(file: string): Promise<string | null> {
  const digest = createHash("sha256");
  try {
    await pipeline(createReadStream(file), digest);
    return digest.digest("hex");
  } catch (error) {
    if (["ENOENT", "ENOTDIR", "EISDIR"].includes((error as NodeJS.ErrnoException).code ?? "")) return null;
    throw error;
  }
}
