/*
 * Lays out the project's side column from top to bottom: the way back to all projects, document
 * tiles, quick launch, file explorer, update banner and terminal button. It holds no state of its
 * own; the project's record comes from the projects store, while the folder comes in as a prop and
 * is passed on to the parts that need it. Actions go to the workspace's open functions or to the
 * side chat.
 */
import { ChevronLeft, SquareTerminal } from "lucide-react";
import type { ProjectRecord } from "../../../bridge/projects";
import { baseName } from "../../../bridge/rules/paths";
import { contextFileOf } from "../../assistant";
import { Button } from "../../shared/controls";
import { sideChat } from "../chat/useSideChat";
import { FileExplorer } from "../explorer/FileExplorer";
import { UpdateBanner } from "../projects/UpdateBanner";
import { useProjects } from "../projects/useProjects";
import { openFile, openTerminal, openUrl } from "../workspace/openThings";
import { showHome } from "../workspace/useScreen";
import { DocumentTile } from "./DocumentTile";
import { QuickLaunch } from "./QuickLaunch";

/** The ways into the project's documents, with its files below. */
export function ProjectSidebar({ projectPath }: { projectPath: string }) {
  // May be null although a path is given; the name then falls back to the folder's and the
  // explorer gets no project id.
  const activeProject = useProjects((state) => state.active);
  // The explorer is keyed by the project path, so a change of project mounts a fresh one and
  // nothing it held for the old folder carries over. Its wrapper takes the height that is left,
  // with `min-h-0` letting it shrink below its content so that the footer stays in view.
  return (
    <div className="flex h-full flex-col">
      <div className="flex flex-col gap-3 border-b border-hairline p-2.5">
        <ProjectNameButton
          activeProject={activeProject}
          fallbackName={baseName(projectPath)}
          onGoHome={showHome}
        />
        <div className="grid grid-cols-2 gap-1.5">
          <DocumentTile kind="notebook" label="Notebook" large projectPath={projectPath} />
          <DocumentTile kind="latex" label="LaTeX" large projectPath={projectPath} />
        </div>
        <QuickLaunch projectPath={projectPath} />
      </div>
      <h2 className="px-2.5 pt-2.5 pb-1 text-secondary font-medium text-faint">Explorer</h2>
      <div className="min-h-0 flex-1">
        <FileExplorer
          key={projectPath}
          projectPath={projectPath}
          projectId={activeProject?.id}
          onOpenFile={openFile}
          onOpenExternal={openUrl}
          onAddToContext={({ path }) => sideChat.addFile(contextFileOf(path))}
          onTranscribeHandwritten={sideChat.transcribe}
        />
      </div>
      <UpdateBanner />
      <footer className="border-t border-hairline p-1.5">
        <Button
          look="quiet"
          icon={SquareTerminal}
          data-tip="Open a shell in the project folder"
          onClick={openTerminal}
          className="w-full justify-start px-1.5"
        >
          Terminal
        </Button>
      </footer>
    </div>
  );
}

/**
 * Shows where the user is and leads back to the list of projects with the same click.
 */
function ProjectNameButton({
  activeProject,
  fallbackName,
  onGoHome,
}: {
  activeProject: ProjectRecord | null;
  /**
   * The last part of the project's path, used when the record is absent or has no name.
   */
  fallbackName: string;
  onGoHome(): void;
}) {
  // The name is chosen with `||` rather than `??`, so an empty string is passed over too: a record
  // named "" in the folder "thesis" shows "thesis", and with neither the button reads "Project".
  return (
    <button
      type="button"
      data-tip="All projects"
      onClick={onGoHome}
      className="flex h-8 w-full items-center gap-1.5 rounded-md px-1.5 text-left text-[14px] font-semibold hover:bg-ink/5"
    >
      <ChevronLeft size={16} aria-hidden className="shrink-0 text-faint" />
      <span className="truncate">{activeProject?.name || fallbackName || "Project"}</span>
    </button>
  );
}
