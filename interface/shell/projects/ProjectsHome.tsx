import { bridge } from "../../shared/bridge/bridge";
import { openSettings } from "../settings/useSettings";
import { revealFile } from "../../shared/files/reveal";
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
      onOpenProject={openProject}
      onCreateProject={createProject}
      onOpenFolder={openFolder}
      onRenameProject={renameProject}
      onDeleteProject={deleteProject}
      onRelocateProject={relocateProject}
      onOpenSettings={openSettings}
      onReveal={bridge().revealInExplorer && revealFile}
      onClose={folder ? showWorkspace : undefined}
    />
  );
}
