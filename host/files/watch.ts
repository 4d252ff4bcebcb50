import { watch, type FSWatcher } from "node:fs";
import { readdir } from "node:fs/promises";
import path from "node:path";
import { folderOf } from "../../bridge/rules/paths";
import { ENVIRONMENT_MARK, isLeftOut } from "./tree";

const QUIET = 80;
const LONGEST_WAIT = 1000;
const MOST_NAMED = 40;

/** Changed paths relative to the watched folder, or null when there were too many to name. */
export type Changes = string[] | null;

/**
 * Watches a folder with everything below it and reports changes once they have settled. Linux has no
 * recursive watch, so there every folder gets one of its own; a watch a file would cost too much.
 */
export function watchTree(
  root: string,
  report: (changes: Changes) => void,
  onLimit?: () => void,
): () => void {
  const watchers = new Map<string, FSWatcher>();
  const changed = new Set<string>();
  let quiet: NodeJS.Timeout | null = null;
  let deadline = 0;
  let closed = false;

  function note(relative: string): void {
    if (closed || relative.split("/").some(isLeftOut)) return;
    changed.add(relative);
    const now = Date.now();
    if (!quiet) deadline = now + LONGEST_WAIT;
    else clearTimeout(quiet);
    quiet = setTimeout(flush, Math.max(0, Math.min(QUIET, deadline - now)));
  }

  function flush(): void {
    quiet = null;
    const names = [...changed];
    changed.clear();
    report(names.length > MOST_NAMED ? null : names);
  }

  async function watchFolder(relative: string): Promise<void> {
    const full = path.join(root, relative);
    const isIn = relative === "" || watchers.has(folderOf(relative));
    if (closed || !isIn || watchers.has(relative)) return;
    try {
      const watcher = watch(full, (event, name) => {
        if (name === null) return note(relative || ".");
        if (name === ENVIRONMENT_MARK && relative !== "") return unwatch(relative);
        const child = relative ? `${relative}/${name}` : name;
        note(child);
        // The folder that was watched under this name may have been moved away.
        if (event === "rename") unwatch(child);
        if (!isLeftOut(name)) void watchFolder(child);
      });
      watcher.on("error", () => unwatch(relative));
      watchers.set(relative, watcher);
    } catch (error) {
      // A file, or a folder that is gone again; only the system's limit is worth a word.
      if ((error as NodeJS.ErrnoException).code === "ENOSPC") onLimit?.();
      return;
    }
    const entries = await readdir(full, { withFileTypes: true }).catch(() => null);
    if (!entries) return unwatch(relative);
    // Its thousands of folders belong to nobody's work, unless it is the project itself.
    if (relative !== "" && entries.some((entry) => entry.name === ENVIRONMENT_MARK)) return unwatch(relative);
    for (const entry of entries) {
      if (!entry.isDirectory() || isLeftOut(entry.name)) continue;
      await watchFolder(relative ? `${relative}/${entry.name}` : entry.name);
    }
  }

  function unwatch(relative: string): void {
    for (const [folder, watcher] of watchers) {
      if (folder !== relative && !folder.startsWith(`${relative}/`)) continue;
      watcher.close();
      watchers.delete(folder);
    }
  }

  if (process.platform === "linux") void watchFolder("");
  else {
    const watcher = watch(root, { recursive: true }, (_event, name) =>
      note((name ?? ".").replaceAll("\\", "/")),
    );
    watcher.on("error", () => unwatch(""));
    watchers.set("", watcher);
  }

  return () => {
    closed = true;
    if (quiet) clearTimeout(quiet);
    for (const watcher of watchers.values()) watcher.close();
    watchers.clear();
  };
}
