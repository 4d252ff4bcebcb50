import { createHash, randomUUID } from "node:crypto";
import { copyFile, readFile, rm } from "node:fs/promises";
import path from "node:path";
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

  async all(): Promise<FileChange[]> {
    return ((await readRecord(this.listFile)) as FileChange[] | null) ?? [];
  }

  /** Where programs may put copies that `add` then takes over by name. */
  newCopyName(): string {
    return randomUUID();
  }

  copyPath(name: string): string {
    return path.join(this.folder, name);
  }

  /** Call before a file changes, and what it answers after that. The first copy of a turn counts. */
  async keep(turn: number, file: string): Promise<() => Promise<void>> {
    const isKnown = (await this.all()).some((change) => change.turn === turn && change.path === file);
    if (!isKnown) {
      const name = this.newCopyName();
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

  add(turn: number, file: string, before: string | null): Promise<void> {
    return this.update((changes) =>
      changes.some((change) => change.turn === turn && change.path === file)
        ? changes
        : [...changes, { turn, path: file, before }],
    );
  }

  async finish(turn: number, file: string): Promise<void> {
    const after = await digestOf(file);
    await this.update((changes) =>
      changes.map((change) => (change.turn === turn && change.path === file ? { ...change, after } : change)),
    );
  }

  update(work: (changes: FileChange[]) => FileChange[]): Promise<void> {
    return inOrder(`changes in ${this.folder}`, async () => {
      await writeRecord(this.listFile, work(await this.all()));
    });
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
  const bytes = await readFile(file).catch(() => null);
  return bytes && createHash("sha256").update(bytes).digest("hex");
}
