import { existsSync } from "node:fs";
import { copyFile, mkdir, readFile } from "node:fs/promises";
import path from "node:path";
import { freeFileName } from "../../../bridge/rules/fileNames";
import { writeWhole } from "../../files/writeWhole";
import { digestOf, type ConversationChanges, type FileChange } from "./changes";

interface Restorable {
  path: string;
  /** The copy that goes back. */
  copy: string;
  /** What the assistant left there last. */
  after: string | null | undefined;
}

/** Files that go back to what they were before a user's message. Files made since then stay. */
export async function restorableFiles(changes: ConversationChanges, turn: number): Promise<Restorable[]> {
  const files = new Map<string, Restorable | null>();
  for (const { path, before, after } of since(await changes.all(), turn)) {
    const known = files.get(path);
    if (known) known.after = after;
    else if (known === undefined) files.set(path, before === null ? null : { path, copy: before, after });
  }
  const found: Restorable[] = [];
  for (const file of files.values()) {
    const original = file && (await digestOf(changes.copyPath(file.copy)));
    if (original && original !== (await digestOf(file.path))) found.push(file);
  }
  return found;
}

/**
 * Puts the files back. One that the user has edited since the assistant did is first copied beside
 * itself under a free name, so that no edit is lost.
 */
export async function restoreFiles(changes: ConversationChanges, turn: number): Promise<void> {
  const files = await restorableFiles(changes, turn);
  // All edits are safe before the first file goes back.
  for (const file of files) {
    const now = await digestOf(file.path);
    if (now !== null && now !== file.after) await copyBeside(file.path);
  }
  for (const file of files) {
    await mkdir(path.dirname(file.path), { recursive: true });
    await writeWhole(file.path, await readFile(changes.copyPath(file.copy)));
  }
}

async function copyBeside(file: string): Promise<void> {
  const { dir, name, ext } = path.parse(file);
  const free = await freeFileName(`${name} (your edits)${ext}`, (name) => existsSync(path.join(dir, name)));
  await copyFile(file, path.join(dir, free));
}

/**
 * Forgets the turns from a message on. Changes that were not taken back count as the turn's before it,
 * so that going further back later still finds the oldest copy.
 */
export function forgetTurns(
  changes: ConversationChanges,
  turn: number,
  wereRestored: boolean,
): Promise<void> {
  return changes.update((all) =>
    wereRestored
      ? all.filter((change) => change.turn < turn)
      : all.map((change) => ({ ...change, turn: Math.min(change.turn, turn - 1) })),
  );
}

function since(changes: FileChange[], turn: number): FileChange[] {
  return changes.filter((change) => change.turn >= turn);
}
