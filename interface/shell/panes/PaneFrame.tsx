import { memo } from "react";
import { tabAccentClasses } from "../../shared/accents/accents";
import { classNames } from "../../shared/controls";
import type { WorkspaceTab } from "../tabs/tabs";
import { tabs as change } from "../tabs/useTabs";
import { keepPlace, paneElementId } from "./paneFocus";
import type { PaneProject } from "./paneForTab";
import { TabPane } from "./TabPane";

interface PaneFrameProps {
  tab: WorkspaceTab;
  project: PaneProject;
  isShown: boolean;
  isMounted: boolean;
  /** Its part of the width, and its place among what is shown. */
  share: number;
  order?: number;
}

/** The place of one tab's pane. Choosing another tab costs only the two that change. */
export const PaneFrame = memo(function PaneFrame({
  tab,
  project,
  isShown,
  isMounted,
  share,
  order,
}: PaneFrameProps) {
  return (
    <div
      id={paneElementId(tab.id)}
      role="tabpanel"
      aria-label={tab.title}
      onFocus={keepPlace}
      // The other side of a split becomes the active one.
      onPointerDownCapture={() => !tab.active && change.activate(tab.id)}
      style={{ flex: `${share} 1 0`, order }}
      className={classNames(
        "min-h-0 min-w-0 flex-col overflow-hidden border-[3px]",
        tabAccentClasses(tab.type).frame,
        isShown ? "flex" : "hidden",
      )}
    >
      {isMounted && <TabPane tab={tab} project={project} />}
    </div>
  );
});
