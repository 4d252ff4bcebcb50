import type { FileChange } from "../../../bridge/files";
import { pathKey } from "../../../bridge/rules/paths";
import { bridge } from "../bridge/bridge";

/** Whether a change that the host reports is about this file. */
export function isChangeOf(change: FileChange, path: string): boolean {
  if (change.path) return pathKey(change.path) === pathKey(path);
  return change.filename !== undefined && `/${pathKey(path)}`.endsWith(`/${pathKey(change.filename)}`);
}

/** The assistant's working folder changes constantly, so what shows a whole document does not follow it. */
export function isWorkingFile(path: string): boolean {
  return /(^|[\\/])ai_workspace([\\/]|$)/.test(path);
}

/** Calls back whenever another program or pane has changed the file. Answers a way to stop. */
export function onFileChanged(path: string, callback: () => void): () => void {
  let known = lastWrite(path);
  const remove = bridge().onFsChanged?.((_event, change) => {
    const before = known;
    if (change.filename) {
      if (!isChangeOf(change, path)) return;
      known = lastWrite(path);
      callback();
      return;
    }
    // So many files changed at once that their names were left out.
    known = lastWrite(path);
    void Promise.all([before, known]).then(([old, now]) => {
      if (old !== now) callback();
    });
  });
  return () => remove?.();
}

async function lastWrite(path: string): Promise<number | null> {
  const about = await bridge().statFile?.(path);
  return about?.success ? about.mtime : null;
}
