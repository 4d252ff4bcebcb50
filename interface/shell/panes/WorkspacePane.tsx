import { useState } from "react";
import { activeTab, validSplit, type TabSplit } from "../tabs/tabs";
import { useTabs } from "../tabs/useTabs";
import { useDocumentKeys, useLostFocus } from "./paneFocus";
import type { PaneProject } from "./paneForTab";
import { PaneFrame } from "./PaneFrame";
import { useSelectAll } from "./selectAll";
import { SplitDivider } from "./SplitDivider";
import { StartScreen } from "./StartScreen";

/** Slow to start, so they wait until somebody looks at them. */
const MOUNTED_WHEN_SHOWN = ["pdf", "browser"];

/** One pane for each open tab. Hidden ones stay as they are; the active one shows, or both sides of a split. */
export function WorkspacePane({ project }: { project: PaneProject }) {
  const state = useTabs();
  const active = activeTab(state.tabs);
  useDocumentKeys(active?.id);
  useLostFocus();
  useSelectAll();
  const [seen, setSeen] = useState<ReadonlySet<string>>(new Set());
  const split = validSplit(state);
  const shownSplit = split && active && [split.left, split.right].includes(active.id) ? split : null;

  const shown = shownSplit ? [shownSplit.left, shownSplit.right] : active ? [active.id] : [];
  if (shown.some((id) => !seen.has(id))) setSeen(new Set([...seen, ...shown]));

  // In an order of its own, so that moving a tab in the strip never takes a pane out of the page.
  const panes = state.tabs.toSorted((a, b) => (a.id < b.id ? -1 : 1));
  return (
    <main className="relative flex min-w-80 flex-1">
      {state.tabs.length === 0 && <StartScreen />}
      {panes.map((tab) => (
        <PaneFrame
          key={tab.id}
          tab={tab}
          project={project}
          isShown={shown.includes(tab.id)}
          isMounted={seen.has(tab.id) || !MOUNTED_WHEN_SHOWN.includes(tab.type)}
          {...sideOf(tab.id, shownSplit)}
        />
      ))}
      {shownSplit && <SplitDivider />}
    </main>
  );
}

function sideOf(id: string, split: TabSplit | null): { share: number; order?: number } {
  if (id === split?.left) return { share: split.ratio, order: 1 };
  if (id === split?.right) return { share: 1 - split.ratio, order: 3 };
  return { share: 1 };
}
