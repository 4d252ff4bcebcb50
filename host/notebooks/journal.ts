import { open, readFile, rm } from "node:fs/promises";
import type { Change } from "./pages";

/** Changes that are safe on the disk and not yet in the notebook's own file. */
export interface JournalEntry extends Change {
  revision: number;
}

/** Answers when the disk has the entry. */
export async function addToJournal(file: string, entry: JournalEntry): Promise<void> {
  const handle = await open(file, "a", 0o600);
  try {
    // The line break comes first, so that an entry cut off by a crash or a full disk spoils only itself.
    await handle.writeFile(`\n${JSON.stringify(entry)}`);
    await handle.datasync();
  } finally {
    await handle.close();
  }
}

export async function readJournal(file: string): Promise<JournalEntry[]> {
  const text = await readFile(file, "utf8").catch((error: NodeJS.ErrnoException) => {
    if (error.code === "ENOENT") return "";
    throw error;
  });
  return text.split("\n").flatMap((line) => {
    try {
      return line === "" ? [] : [JSON.parse(line) as JournalEntry];
    } catch {
      return [];
    }
  });
}

export async function clearJournal(file: string): Promise<void> {
  await rm(file, { force: true });
}
