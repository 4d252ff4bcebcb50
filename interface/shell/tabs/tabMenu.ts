/*
 * Builds the menu of one tab from the tab itself, its neighbours and the current split. Most
 * entries change the tab store directly, while closing goes through `onClose`, so the caller can
 * deal with unsaved work first. Entries that make no sense at the moment are disabled with a tip
 * or, for the split's own, left out.
 */
import type { MenuEntry } from "../../shared/menus";
import { canDuplicate, type TabSplit, type WorkspaceTab } from "./tabs";
import { tabs as change } from "./useTabs";

/** What can be done with one tab. */
export function tabMenu(
  tab: WorkspaceTab,
  tabs: readonly WorkspaceTab[],
  split: TabSplit | null,
  onClose: (id: string) => void,
): MenuEntry[] {
  const isSplit = split !== null && [split.left, split.right].includes(tab.id);
  // An ingestion tab is not offered as a partner, so with nothing else open the split entry is
  // disabled.
  const others = tabs.filter((other) => other.id !== tab.id && other.type !== "ingestion");
  return [
    {
      label: "Duplicate tab",
      disabled: !canDuplicate(tab),
      tip: canDuplicate(tab)
        ? "Open a second view of this tab"
        : "Only viewers can be opened twice — two editors on one file would each save over the other",
      onSelect: () => change.duplicate(tab.id),
    },
    {
      label: isSplit ? "Split with another…" : "Split with…",
      disabled: others.length === 0,
      tip:
        others.length > 0
          ? "Show another open tab beside this one"
          : "Open another tab to show beside this one",
      entries: [
        { heading: `Show beside ${tab.title}` },
        ...others.map((other) => ({
          label: other.title,
          // The menu's tab becomes the left side and the active one; the chosen tab is moved right
          // behind it.
          onSelect: () => change.split(tab.id, other.id),
        })),
      ],
    },
    isSplit && { label: "Swap sides", onSelect: change.swapSplit },
    isSplit && { label: "Unsplit", onSelect: change.unsplit },
    "divider",
    { label: "Close tab", onSelect: () => onClose(tab.id) },
  ];
}
