import { copyFile, mkdir, readFile, stat } from "node:fs/promises";
import path from "node:path";
import { writeNewFile } from "../../files/newFile";
import { refuseInGoneProject } from "../../files/saveFile";
import { writeWhole } from "../../files/writeWhole";
import { digestOf, type ConversationChanges, type FileChange } from "./changes";

interface Restorable {
  path: string;
  status: "changed" | "deleted";
  /** Where the content is that goes back. */
  original: string;
  /** Where the file is as the user last left it, when the user has edited it since then. */
  edited: string | null;
}

/** Files that go back to what they were before a user's message. Files made since then stay. */
export async function restorableFiles(changes: ConversationChanges, turn: number): Promise<Restorable[]> {
  const since = (await changes.allForSure())
    .filter((change) => change.turn >= turn)
    .toSorted((one, other) => one.turn - other.turn);
  const found: Restorable[] = [];
  for (const file of new Set(since.map((change) => change.path))) {
    const ofFile = since.filter((change) => change.path === file);
    const before = ofFile[0]?.before;
    if (!before) continue;
    const original = changes.copyPath(before);
    const now = await digestOf(file);
    if (now === (await digestOf(original))) continue;
    const status = now === null ? "deleted" : "changed";
    found.push({ path: file, status, original, edited: await lastEdited(changes, ofFile, now) });
  }
  return found;
}

/** What the assistant found differs from what it had left there: in between, the user was at work. */
async function lastEdited(
  changes: ConversationChanges,
  ofFile: readonly FileChange[],
  now: string | null,
): Promise<string | null> {
  const last = ofFile.at(-1);
  if (last && now !== null && now !== last.after) return last.path;
  for (let index = ofFile.length - 1; index > 0; index -= 1) {
    const copy = ofFile[index]?.before;
    if (copy && (await digestOf(changes.copyPath(copy))) !== ofFile[index - 1]?.after) {
      return changes.copyPath(copy);
    }
  }
  return null;
}

/**
 * Puts the files back. One that the user has edited since then is first copied beside itself under a free
 * name, so that no edit is lost.
 */
export async function restoreFiles(
  changes: ConversationChanges,
  turn: number,
  project: string,
): Promise<void> {
  const files = await restorableFiles(changes, turn);
  for (const file of files) {
    await refuseInGoneProject(file.path, project);
    await mkdir(path.dirname(file.path), { recursive: true });
  }
  // All edits are safe before the first file goes back.
  for (const { edited, path } of files) if (edited) await copyBeside(edited, path);
  for (const { original, path } of files) {
    await writeWhole(path, await readFile(original), { mode: (await stat(original)).mode & 0o777 });
  }
}

async function copyBeside(edited: string, file: string): Promise<void> {
  const { dir, name, ext } = path.parse(file);
  await writeNewFile(dir, `${name} (your edits)${ext}`, (free) => copyFile(edited, free));
}

/**
 * Forgets the turns from a message on. Changes that were not taken back count as the turn's before it,
 * so that going further back later still finds the oldest copy.
 */
export async function forgetTurns(
  changes: ConversationChanges,
  turn: number,
  wereRestored: boolean,
): Promise<void> {
  await changes.update((all) =>
    wereRestored
      ? all.filter((change) => change.turn < turn)
      : all.map((change) => ({ ...change, turn: Math.min(change.turn, turn - 1) })),
  );
  await changes.tidy();
}
