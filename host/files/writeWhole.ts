import { randomBytes } from "node:crypto";
import { open, realpath, rename, rm, stat } from "node:fs/promises";
import path from "node:path";

/** Names of half-written files; watchers and trees leave them out. */
export const HALF_WRITTEN = /\.[0-9a-f]{12}\.quillmar-part$/;

const queues = new Map<string, Promise<unknown>>();

/** Runs work on one path after all earlier work on it, so that the newest write lands last. */
export function inOrder<Answer>(key: string, work: () => Promise<Answer>): Promise<Answer> {
  const before = queues.get(key) ?? Promise.resolve();
  const run = before.then(work, work);
  const settled = run.then(
    () => undefined,
    () => undefined,
  );
  queues.set(key, settled);
  void settled.then(() => {
    if (queues.get(key) === settled) queues.delete(key);
  });
  return run;
}

/**
 * Replaces a file's whole content: written beside it and renamed, so that nobody ever reads half a
 * file and a failure leaves the old content. The parent folder must exist. Links are followed, and an
 * existing file keeps its permissions.
 */
export function writeWhole(
  file: string,
  content: string | Uint8Array,
  options: { mode?: number } = {},
): Promise<void> {
  return inOrder(path.resolve(file), async () => {
    const target = await realpath(file).catch(() => file);
    const existing = await stat(target).catch(() => null);
    if (existing?.isDirectory()) throw new Error(`"${path.basename(file)}" is a folder.`);
    const part = `${target}.${randomBytes(6).toString("hex")}.quillmar-part`;
    try {
      const handle = await open(part, "wx", options.mode ?? (existing ? existing.mode & 0o777 : 0o666));
      try {
        await handle.writeFile(content);
        await handle.sync();
      } finally {
        await handle.close();
      }
      await rename(part, target);
    } catch (error) {
      await rm(part, { force: true });
      throw error;
    }
  });
}
