import { useState } from "react";
import { tabAccentClasses } from "../../shared/accents/accents";
import { classNames } from "../../shared/controls";
import { activeTab, validSplit, type TabSplit, type WorkspaceTab } from "../tabs/tabs";
import { tabs as change, useTabs } from "../tabs/useTabs";
import { keepPlace, paneElementId, useDocumentKeys, useLostFocus } from "./paneFocus";
import type { PaneProject } from "./paneForTab";
import { SplitDivider } from "./SplitDivider";
import { StartScreen } from "./StartScreen";
import { TabPane } from "./TabPane";

/** Slow to start, so they wait until somebody looks at them. */
const MOUNTED_WHEN_SHOWN = ["pdf", "browser"];

/** One pane for each open tab. Hidden ones stay as they are; the active one shows, or both sides of a split. */
export function WorkspacePane({ project }: { project: PaneProject }) {
  const state = useTabs();
  const active = activeTab(state.tabs);
  useDocumentKeys(active?.id);
  useLostFocus();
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
        <div
          key={tab.id}
          id={paneElementId(tab.id)}
          role="tabpanel"
          aria-label={tab.title}
          onFocus={keepPlace}
          onPointerDownCapture={() => shownSplit && !tab.active && change.activate(tab.id)}
          style={sideStyle(tab, shownSplit)}
          className={classNames(
            "min-h-0 min-w-0 flex-col overflow-hidden border-[3px]",
            tabAccentClasses(tab.type).frame,
            shown.includes(tab.id) ? "flex" : "hidden",
          )}
        >
          {(seen.has(tab.id) || !MOUNTED_WHEN_SHOWN.includes(tab.type)) && (
            <TabPane tab={tab} project={project} />
          )}
        </div>
      ))}
      {shownSplit && <SplitDivider />}
    </main>
  );
}

function sideStyle(tab: WorkspaceTab, split: TabSplit | null): React.CSSProperties {
  if (!split) return { flex: "1 1 0" };
  const isLeft = tab.id === split.left;
  return { flex: `${isLeft ? split.ratio : 1 - split.ratio} 1 0`, order: isLeft ? 1 : 3 };
}
