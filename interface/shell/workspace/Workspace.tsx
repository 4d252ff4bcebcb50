/*
 * Lays out the open project: a header with the tab strip and tools, and below it the sidebar, the
 * documents and the side chat. The state lives in stores outside the components, and each
 * component subscribes to the parts it shows. The number of open tabs governs the sidebar from two
 * sides: it is brought up when no tab is left, and it may hide itself only while there is one.
 */
import { FolderKanban, PanelLeft, Settings } from "lucide-react";
import { useEffect, useMemo } from "react";
import { PaneBoundary } from "../../shared/boundary/PaneBoundary";
import { Button, IconButton } from "../../shared/controls";
import { AppLogo } from "../../shared/icons/AppLogo";
import { SideChat } from "../chat/SideChat";
import { sideChat, useSideChat } from "../chat/useSideChat";
import { NewDocumentDialog } from "../create/NewDocumentDialog";
import { WorkspacePane } from "../panes/WorkspacePane";
import { useProjects } from "../projects/useProjects";
import { openSettings } from "../settings/useSettings";
import { ProjectSidebar } from "../sidebar/ProjectSidebar";
import { useAutoHide } from "../sidebar/useAutoHide";
import { NewTabButton } from "../tabs/NewTabButton";
import { TabStrip } from "../tabs/TabStrip";
import { useTabs } from "../tabs/useTabs";
import { closeTab } from "./openThings";
import { showHome, useScreen } from "./useScreen";

/** The open project: its tabs, its files and what stands beside them. */
export default function Workspace() {
  // The parts below take a string, so no folder is handed on as an empty one.
  const projectDir = useProjects((state) => state.folder) ?? "";
  const projectId = useProjects((state) => state.active?.id);
  const name = useProjects((state) => state.active?.name);
  useEffect(() => {
    // Tells the windows of several projects apart.
    document.title = name ? `${name} – Quillmar` : "Quillmar";
  }, [name]);
  const isSidebarShown = useScreen((state) => state.isSidebarShown);
  // Selecting a boolean instead of the list means that opening a third tab or switching tabs does
  // not draw the whole workspace again; only the step between none and some does.
  const hasTabs = useTabs((state) => state.tabs.length > 0);
  // Runs on mount and when `hasTabs` flips, not on each render. The user can therefore still hide
  // the sidebar by its button while nothing is open.
  useEffect(() => {
    // With nothing open the explorer is what the user needs next.
    if (!hasTabs) useScreen.setState({ isSidebarShown: true });
  }, [hasTabs]);
  // Keeps one object until the id or the folder changes. A literal in the JSX would be a new
  // `project` on each render, and effects or memos that depend on it would run again.
  const project = useMemo(() => ({ projectId, projectDir }), [projectId, projectDir]);
  return (
    <div className="flex h-full flex-col">
      <header className="flex h-11 shrink-0 items-center gap-1 border-b border-hairline bg-desk px-2">
        <Button look="quiet" icon={FolderKanban} onClick={showHome}>
          Projects
        </Button>
        <IconButton
          icon={PanelLeft}
          label={isSidebarShown ? "Hide sidebar" : "Show sidebar"}
          onClick={() => useScreen.setState({ isSidebarShown: !isSidebarShown })}
        />
        <TabStrip onClose={closeTab} />
        <NewTabButton projectPath={projectDir} />
        <Tools />
      </header>
      <div className="flex min-h-0 flex-1">
        {isSidebarShown && <Sidebar projectPath={projectDir} />}
        <WorkspacePane project={project} />
        <SideChat />
      </div>
      <NewDocumentDialog />
    </div>
  );
}

/** What stands ready beside every document. */
function Tools() {
  // Subscribed here and not in `Workspace`, so that toggling the chat does not draw the whole
  // workspace again on account of this button.
  const isChatOpen = useSideChat((state) => state.isOpen);
  return (
    <div role="group" aria-label="Tools" className="ml-auto flex shrink-0 gap-1 pl-2">
      <IconButton
        icon={AssistantMark}
        label="Quillmar assistant"
        pressed={isChatOpen}
        onClick={sideChat.toggle}
      />
      <IconButton icon={Settings} label="Settings" onClick={() => openSettings("latex")} />
    </div>
  );
}

/** Its hat is lost at the size of the other icons. */
function AssistantMark() {
  return <AppLogo size={20} />;
}

/** The sidebar's column. It makes room for the documents when nobody uses it. */
function Sidebar({ projectPath }: { projectPath: string }) {
  // The tabs are read with `getState` when the callback runs, so it sees the present list and the
  // sidebar needs no subscription. Without the check the sidebar would hide with no tab open, and
  // the effect in `Workspace` would not bring it back, since `hasTabs` had not changed.
  const use = useAutoHide(() => {
    if (useTabs.getState().tabs.length > 0) useScreen.setState({ isSidebarShown: false });
  });
  return (
    <aside aria-label="Project" className="w-[280px] shrink-0 border-r border-hairline" {...use}>
      <PaneBoundary name="The sidebar">
        <ProjectSidebar projectPath={projectPath} />
      </PaneBoundary>
    </aside>
  );
}
