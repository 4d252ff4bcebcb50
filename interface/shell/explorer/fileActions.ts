import type { FileTreeNode } from "../../../bridge/files";
import type { Outcome } from "../../../bridge/outcome";
import { folderOf } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { confirmAction } from "../../shared/dialogs";
import { tellFileMoved } from "../../shared/files/fileMoves";
import { notice } from "../../shared/notices";
import { finishWork, unsavedWorks } from "../../shared/unsaved";
import { isAtOrBelow } from "../tabs/followFile";
import { tabs, useTabs } from "../tabs/useTabs";

/** What the explorer does to files on the disk. Each says itself why it did not work. */

/** Answers the new path, or null when the name stayed. */
export function renameFile(node: FileTreeNode, name: string): Promise<string | null> {
  if (name === "" || name === node.name) return Promise.resolve(null);
  return place(node.path, async () => bridge().renameItem?.(node.path, name));
}

/** Answers the new path, or null when the file stayed where it was. */
export function moveFile(path: string, folder: string): Promise<string | null> {
  if (path === folder || folderOf(path) === folder) return Promise.resolve(null);
  return place(path, async () => bridge().moveItem?.(path, folder));
}

/** Answers whether the user wanted it and it was done. */
export async function deleteFile(node: FileTreeNode): Promise<boolean> {
  if (!(await confirmAction(`Delete "${node.name}"?`, "Delete", { danger: true }))) return false;
  const answer = await bridge().deleteItem?.(node.path);
  if (!answer?.success) {
    notice(answer?.error ?? "Files can only be deleted in the desktop app.");
    return false;
  }
  // What was typed and never saved stays, so that it can still be.
  for (const { id } of useTabs.getState().tabs) {
    if (isAtOrBelow(id, node.path) && unsavedWorks(id).length === 0) tabs.close(id);
  }
  return true;
}

/** Gives a file another path. Its tabs go along: an editor left behind would write the old file anew. */
async function place(
  path: string,
  change: () => Promise<Outcome<{ path: string }> | undefined>,
): Promise<string | null> {
  for (const { id } of useTabs.getState().tabs) {
    if (isAtOrBelow(id, path) && !(await finishWork(id))) return null;
  }
  const answer = await change();
  if (!answer?.success) {
    notice(answer?.error ?? "Files can only be changed in the desktop app.");
    return null;
  }
  tellFileMoved(path, answer.path);
  tabs.followFile(path, answer.path);
  return answer.path;
}
