import { bridge, messageOf } from "../../shared/bridge/bridge";
import { openSettings } from "../settings/useSettings";
import { revealFile } from "../../shared/files/reveal";
import { notice } from "../../shared/notices";
import { showWorkspace } from "../workspace/useScreen";
import {
  createProject,
  deleteProject,
  openFolder,
  openProject,
  relocateProject,
  renameProject,
} from "./projectActions";
import { ProjectLauncher } from "./ProjectLauncher";
import { useProjects } from "./useProjects";

/** The projects home with the real projects and what can be done to them. */
export function ProjectsHome() {
  const { projects, active, folder } = useProjects();
  return (
    <ProjectLauncher
      projects={projects}
      activeProjectId={active?.id}
      onOpenProject={told(openProject)}
      onCreateProject={told(createProject)}
      onOpenFolder={told(openFolder)}
      onRenameProject={told(renameProject)}
      onDeleteProject={told(deleteProject)}
      onRelocateProject={told(relocateProject)}
      onOpenSettings={openSettings}
      onReveal={bridge().revealInExplorer && revealFile}
      onClose={folder ? showWorkspace : undefined}
    />
  );
}

/** An action whose failure is shown, such as that of a disk without room. */
function told<Values extends unknown[]>(
  action: (...values: Values) => Promise<void>,
): (...values: Values) => void {
  return (...values) => {
    action(...values).catch((error: unknown) => notice(`That could not be done. ${messageOf(error)}`));
  };
}
