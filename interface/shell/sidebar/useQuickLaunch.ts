import { create } from "zustand";

export interface QuickLaunchItem {
  id: string;
  label: string;
  url: string;
  emoji: string;
}

const KEY = "vellora-quicklaunch";

/** Links that came with earlier versions; they leave the list when it is loaded. */
const BUILTIN_QUICK_LINK_IDS = ["scholar", "arxiv", "overleaf", "gemini", "chatgpt", "claude", "google"];

function load(): QuickLaunchItem[] {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(KEY) ?? "[]");
    if (!Array.isArray(stored)) return [];
    return (stored as QuickLaunchItem[]).filter((item) => !BUILTIN_QUICK_LINK_IDS.includes(item.id));
  } catch {
    return [];
  }
}

/** The user's own links, kept in this browser for all projects. */
export const useQuickLaunch = create<{ items: QuickLaunchItem[] }>(() => ({ items: load() }));

function save({ items }: { items: QuickLaunchItem[] }): void {
  try {
    localStorage.setItem(KEY, JSON.stringify(items));
  } catch {
    // Written again with the next change.
  }
}
save(useQuickLaunch.getState());
useQuickLaunch.subscribe(save);

export function addQuickLaunch(link: Omit<QuickLaunchItem, "id">): void {
  useQuickLaunch.setState(({ items }) => ({ items: [...items, { ...link, id: `custom-${Date.now()}` }] }));
}

export function removeQuickLaunch(id: string): void {
  useQuickLaunch.setState(({ items }) => ({ items: items.filter((item) => item.id !== id) }));
}
