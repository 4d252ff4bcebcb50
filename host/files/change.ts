import { cp, lstat, mkdir, rename, rm, stat } from "node:fs/promises";
import path from "node:path";
import trash from "trash";

/** Why a name cannot be given to a file, or null. */
export function nameRefusal(name: string): string | null {
  if (name.trim() === "" || name === "." || name === "..") return "Enter a name.";
  if (/[/\\\u0000]/.test(name)) return "A name cannot contain a slash.";
  return null;
}

/** Refuses to replace what is there: a plain rename would do it without a word. */
export async function moveWithoutReplacing(from: string, to: string): Promise<void> {
  const [source, target] = [await lstat(from), await lstat(to).catch(() => null)];
  // On file systems that ignore case, "a" and "A" are one file, which may be renamed.
  const isSame = target !== null && target.ino === source.ino && target.dev === source.dev;
  if (target && !isSame) throw new Error(`"${path.basename(to)}" is already there`);
  if (source.isDirectory() && `${to}/`.startsWith(`${from}/`) && to !== from) {
    throw new Error("a folder cannot be moved into itself");
  }
  try {
    await rename(from, to);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EXDEV") throw error;
    await cp(from, to, { recursive: true, errorOnExist: true, force: false, preserveTimestamps: true });
    await rm(from, { recursive: true });
  }
}

/** To the system's trash where there is one, else for good: the page has asked the user. */
export async function discard(file: string): Promise<void> {
  await lstat(file);
  try {
    await trash(file, { glob: false });
  } catch {
    await rm(file, { recursive: true });
  }
}

export async function makeFolder(folder: string): Promise<void> {
  await mkdir(folder, { recursive: true });
  if (!(await stat(folder)).isDirectory()) throw new Error("a file of that name is in the way");
}
