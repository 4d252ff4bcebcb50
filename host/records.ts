import { existsSync } from "node:fs";
import { readFile, rename } from "node:fs/promises";
import path from "node:path";
import { writeWhole } from "./files/writeWhole";

/** A stored record that cannot be read. Its file was kept beside, so that nothing is lost. */
export class DamagedRecord extends Error {
  constructor(readonly keptAs: string) {
    super(`A stored file was damaged. It was kept as "${path.basename(keptAs)}" in Quillmar's own folder.`);
  }
}

/**
 * The JSON value in a file, or null when there is none. A file that does not parse, or whose value is not
 * what the caller expects, is renamed, so that a later write cannot replace what may still be rescued, and
 * this rejects once with `DamagedRecord`.
 */
export async function readRecord(
  file: string,
  isExpected: (value: unknown) => boolean = () => true,
): Promise<unknown> {
  let text: string;
  try {
    text = await readFile(file, "utf8");
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return null;
    throw error;
  }
  try {
    const value: unknown = JSON.parse(text);
    if (isExpected(value)) return value;
  } catch {
    // Kept like a value of another form.
  }
  const keptAs = freeNameBeside(file);
  await rename(file, keptAs);
  throw new DamagedRecord(keptAs);
}

export function writeRecord(file: string, value: unknown): Promise<void> {
  return writeWhole(file, JSON.stringify(value) + "\n", { mode: 0o600 });
}

function freeNameBeside(file: string): string {
  const stamp = new Date().toISOString().slice(0, 19).replaceAll(":", "-");
  for (let number = 0; ; number += 1) {
    const name = `${file}.damaged-${stamp}${number === 0 ? "" : `-${number}`}`;
    if (!existsSync(name)) return name;
  }
}
