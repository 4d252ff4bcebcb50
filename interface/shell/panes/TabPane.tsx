import { memo } from "react";
import { PaneBoundary } from "../../shared/boundary/PaneBoundary";
import { UnsavedArea } from "../../shared/unsaved";
import type { WorkspaceTab } from "../tabs/tabs";
import { paneForTab, type PaneProject } from "./paneForTab";

interface TabPaneProps {
  tab: WorkspaceTab;
  project: PaneProject;
}

/** Changed when a tab is shown or hidden, which is no matter of the pane's. */
const IGNORED: ReadonlySet<string> = new Set(["active", "isMinimized", "favicon"]);

function isSamePane(before: TabPaneProps, after: TabPaneProps): boolean {
  if (before.project !== after.project) return false;
  const keys = Object.keys({ ...before.tab, ...after.tab }) as (keyof WorkspaceTab)[];
  return keys.every((key) => IGNORED.has(key) || before.tab[key] === after.tab[key]);
}

/** One tab's pane. It is not drawn again when another tab is chosen, and cannot take the window with it. */
export const TabPane = memo(function TabPane({ tab, project }: TabPaneProps) {
  return (
    <UnsavedArea value={tab.id}>
      <PaneBoundary name={tab.title}>{paneForTab(tab, project)}</PaneBoundary>
    </UnsavedArea>
  );
}, isSamePane);
