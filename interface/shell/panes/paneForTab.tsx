import type { ReactNode } from "react";
import type { WorkspaceTab } from "../tabs/tabs";
import { TextPane } from "./TextPane";

/** What every pane may know about the project. */
export interface PaneProject {
  projectId?: string;
  projectDir: string;
}

/**
 * The pane that shows a tab, decided from the tab alone. Panes load and save their own content. They
 * come from their subsystem's `index.ts`, which loads each on first use.
 */
export function paneForTab(tab: WorkspaceTab, _project: PaneProject): ReactNode {
  const { type, url } = tab;
  if (!url) return null;
  return <TextPane filePath={url} editable={type === "code" || type === "latex"} />;
}
