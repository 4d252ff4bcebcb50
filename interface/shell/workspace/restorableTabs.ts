import { filePathOf, isFileAddress, oldFilePathOf } from "../../../bridge/rules/fileAddress";
import type { TabKind, WorkspaceTab } from "../tabs/tabs";

type Exists = (path: string) => Promise<boolean | undefined>;

/** The stored tabs that can be shown again: those whose PDF or local page has gone stay away. */
export async function restorableTabs(saved: unknown, exists: Exists): Promise<WorkspaceTab[]> {
  const kept: WorkspaceTab[] = [];
  for (const tab of (Array.isArray(saved) ? saved : []).filter(isTab)) {
    if (kept.some((earlier) => earlier.id === tab.id) || (await hasGone(tab, exists))) continue;
    kept.push({ ...tab, type: tab.type === "marimo" ? "code" : (tab.type as TabKind) });
  }
  const [first, ...others] = kept;
  return first && !kept.some((tab) => tab.active) ? [{ ...first, active: true }, ...others] : kept;
}

type StoredTab = Omit<WorkspaceTab, "type"> & { type: string };

/** One broken entry must not keep the window from opening, again after each reload. */
function isTab(stored: unknown): stored is StoredTab {
  const { id, title, type, url = "" } = (stored ?? {}) as Record<string, unknown>;
  return [id, title, type, url].every((value) => typeof value === "string");
}

async function hasGone(tab: { type: string; url?: string }, exists: Exists): Promise<boolean> {
  const { type, url } = tab;
  if (!url) return false;
  if (type === "pdf") return isMissing(url, exists);
  if (type !== "browser" || !isFileAddress(url)) return false;
  return (await isMissing(filePathOf(url), exists)) && isMissing(oldFilePathOf(url), exists);
}

/** A check that fails says nothing about the file. */
async function isMissing(path: string, exists: Exists): Promise<boolean> {
  try {
    return (await exists(path)) === false;
  } catch {
    return false;
  }
}
