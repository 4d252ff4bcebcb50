/** The open tabs and the two that stand side by side: plain data and the operations on it. */

export type TabKind =
  | "pdf"
  | "note"
  | "markdown"
  | "browser"
  | "terminal"
  | "chat"
  | "notebook"
  | "jupyter"
  | "latex"
  | "code"
  | "python"
  | "image"
  | "video"
  | "audio"
  | "search-results"
  | "references"
  | "scratchpad"
  | "ingestion"
  | "assets"
  | "split-view";

export interface WorkspaceTab {
  /** For a file tab the file's path. */
  id: string;
  title: string;
  type: TabKind;
  /** The file's path, or the address of a page, a video or a sound. */
  url?: string;
  /** What the kind needs besides, such as a search's query. */
  content?: string;
  /** Where a PDF opens. */
  page?: number;
  chatId?: string;
  favicon?: string;
  active?: boolean;
  /** Parked as a badge. */
  isMinimized?: boolean;
  isSplitView?: boolean;
}

export interface TabSplit {
  left: string;
  right: string;
  /** The left side's share of the width. */
  ratio: number;
}

export interface TabsState {
  tabs: readonly WorkspaceTab[];
  split: TabSplit | null;
}

export const noTabs: TabsState = { tabs: [], split: null };

const VIEWERS: readonly TabKind[] = [
  "pdf",
  "browser",
  "image",
  "video",
  "audio",
  "search-results",
  "terminal",
];
const NARROWEST = 0.15;

/** Two editors on one file would each save over the other, so only viewers open twice. */
export function canDuplicate(tab: WorkspaceTab): boolean {
  return VIEWERS.includes(tab.type);
}

export function activeTab(tabs: readonly WorkspaceTab[]): WorkspaceTab | undefined {
  return tabs.find((tab) => tab.active);
}

/** Tabs that do not change keep their identity, so that what shows them has nothing to do. */
function changed(tab: WorkspaceTab, fields: Partial<WorkspaceTab>): WorkspaceTab {
  const isSame = Object.entries(fields).every(([key, value]) => tab[key as keyof WorkspaceTab] === value);
  return isSame ? tab : { ...tab, ...fields };
}

function withActive(tabs: readonly WorkspaceTab[], id: string): WorkspaceTab[] {
  return tabs.map((tab) => (tab.active || tab.id === id ? changed(tab, { active: tab.id === id }) : tab));
}

/** Opens a tab at the end, or activates the one that has its id and leaves that one as it is. */
export function openTab(state: TabsState, tab: WorkspaceTab): TabsState {
  if (!state.tabs.some((open) => open.id === tab.id)) {
    return { ...state, tabs: [...withActive(state.tabs, tab.id), { ...tab, active: true }] };
  }
  const tabs = withActive(state.tabs, tab.id);
  return { ...state, tabs: tabs.map((open) => (open.isMinimized ? { ...open, isMinimized: false } : open)) };
}

/** Opens a second view of a viewer beside the first. */
export function duplicateTab(state: TabsState, id: string): TabsState {
  const index = state.tabs.findIndex((tab) => tab.id === id);
  const source = state.tabs[index];
  if (!source || !canDuplicate(source)) return state;
  const baseId = source.id.replace(/::view-\d+$/, "");
  const baseTitle = baseId === source.id ? source.title : source.title.replace(/ \(\d+\)$/, "");
  let number = 2;
  while (state.tabs.some((tab) => tab.id === `${baseId}::view-${number}`)) number += 1;
  const copy: WorkspaceTab = {
    ...source,
    id: `${baseId}::view-${number}`,
    title: `${baseTitle} (${number})`,
    active: true,
    isMinimized: false,
    isSplitView: false,
  };
  return { ...state, tabs: withActive(state.tabs, copy.id).toSpliced(index + 1, 0, copy) };
}

export function closeTab(state: TabsState, id: string): TabsState {
  const tabs = state.tabs.filter((tab) => tab.id !== id);
  const last = tabs.at(-1);
  return {
    tabs: last && !activeTab(tabs) ? withActive(tabs, last.id) : tabs,
    split: state.split?.left === id || state.split?.right === id ? null : state.split,
  };
}

export function setActiveTab(state: TabsState, id: string): TabsState {
  const tabs = withActive(state.tabs, id);
  return {
    ...state,
    tabs: tabs.map((tab) => (tab.id === id && tab.isMinimized ? { ...tab, isMinimized: false } : tab)),
  };
}

export function updateTab(state: TabsState, id: string, fields: Partial<WorkspaceTab>): TabsState {
  return { ...state, tabs: state.tabs.map((tab) => (tab.id === id ? changed(tab, fields) : tab)) };
}

/** Moves a tab into a gap of the present list: 0 stands before the first tab. */
export function moveTab(state: TabsState, id: string, gap: number): TabsState {
  const from = state.tabs.findIndex((tab) => tab.id === id);
  const tab = state.tabs[from];
  if (!tab) return state;
  const place = Math.min(Math.max(gap, 0), state.tabs.length);
  const to = place > from ? place - 1 : place;
  if (to === from) return state;
  return { ...state, tabs: state.tabs.toSpliced(from, 1).toSpliced(to, 0, tab) };
}

/** Shows two tabs side by side, and puts them side by side in the strip. */
export function splitTabs(state: TabsState, left: string, right: string): TabsState {
  if (left === right) return state;
  const split = { left, right, ratio: 0.5 };
  if (![left, right].every((id) => state.tabs.some((tab) => tab.id === id))) return { ...state, split };
  const moved = moveTab(state, right, state.tabs.findIndex((tab) => tab.id === left) + 1);
  return { ...setActiveTab(moved, left), split };
}

export function swapSplit(state: TabsState): TabsState {
  const { split } = state;
  return split
    ? { ...state, split: { left: split.right, right: split.left, ratio: 1 - split.ratio } }
    : state;
}

export function setSplitRatio(state: TabsState, ratio: number): TabsState {
  const kept = Math.min(Math.max(ratio, NARROWEST), 1 - NARROWEST);
  return state.split ? { ...state, split: { ...state.split, ratio: kept } } : state;
}

/** The split, unless one of its tabs has gone. */
export function validSplit({ tabs, split }: TabsState): TabSplit | null {
  if (!split || split.left === split.right) return null;
  return [split.left, split.right].every((id) => tabs.some((tab) => tab.id === id)) ? split : null;
}
