import { createHash, randomUUID } from "node:crypto";
import { createReadStream } from "node:fs";
import { copyFile, readdir, rm } from "node:fs/promises";
import path from "node:path";
import { pipeline } from "node:stream/promises";
import { inOrder } from "../../files/writeWhole";
import type { Home } from "../../home";
import { readRecord, writeRecord } from "../../records";

/** What the assistant did to one file in one turn. */
export interface FileChange {
  turn: number;
  path: string;
  /** The copy of the file as it was before; null when the assistant made the file. */
  before: string | null;
  /** The digest of what the assistant left there; null when it left nothing. Absent after a crash. */
  after?: string | null;
}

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
    return ((await readRecord(this.listFile)) as FileChange[] | null) ?? [];
  }

  /** Programs may put copies there too. */
  copyPath(name: string): string {
    return path.join(this.folder, name);
  }

  /**
   * Call before a file changes, and what it answers after that: whether the file is another now. The first
   * copy of a turn counts.
   */
  async keep(turn: number, file: string): Promise<() => Promise<boolean>> {
    const isKnown = (await this.all()).some((change) => change.turn === turn && change.path === file);
    if (!isKnown) {
      const name = randomUUID();
      const isThere = await copyFile(file, this.copyPath(name)).then(
        () => true,
        (error: NodeJS.ErrnoException) => {
          if (error.code === "ENOENT") return false;
          throw error;
        },
      );
      await this.add(turn, file, isThere ? name : null);
    }
    return () => this.finish(turn, file);
  }

  /** Takes over what a program did to a file, with the copy from before. Answers whether it is another now. */
  async takeOver(turn: number, file: string, before: string | null): Promise<boolean> {
    await this.add(turn, file, before);
    return this.finish(turn, file);
  }

  private add(turn: number, file: string, before: string | null): Promise<void> {
    return this.update((changes) =>
      changes.some((change) => change.turn === turn && change.path === file)
        ? changes
        : [...changes, { turn, path: file, before }],
    );
  }

  private async finish(turn: number, file: string): Promise<boolean> {
    const isThis = (change: FileChange): boolean => change.turn === turn && change.path === file;
    const copy = (await this.all()).find(isThis)?.before;
    const after = await digestOf(file);
    const isChanged = after !== (copy ? await digestOf(this.copyPath(copy)) : null);
    await this.update((changes) =>
      isChanged
        ? changes.map((change) => (isThis(change) ? { ...change, after } : change))
        : changes.filter((change) => !isThis(change)),
    );
    return isChanged;
  }

  update(work: (changes: FileChange[]) => FileChange[]): Promise<void> {
    return inOrder(`changes in ${this.folder}`, async () => {
      await writeRecord(this.listFile, work(await this.all()));
    });
  }

  /** Removes the copies that no change needs any more. */
  async tidy(): Promise<void> {
    const needed = new Set((await this.all()).map((change) => change.before));
    const names = (await readdir(this.folder)).filter((name) => !name.startsWith("changes.json"));
    await Promise.all(
      names.filter((name) => !needed.has(name)).map((name) => rm(this.copyPath(name), { force: true })),
    );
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
