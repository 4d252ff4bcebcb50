import { FileExplorer } from "../explorer/FileExplorer";
import { useProjects } from "../projects/useProjects";
import { openFile, openUrl } from "../workspace/openThings";

/** The way into the project's documents. */
export function ProjectSidebar({ projectPath }: { projectPath: string }) {
  const projectId = useProjects((state) => state.active?.id);
  return (
    <aside aria-label="Project" className="flex h-full flex-col">
      <FileExplorer
        key={projectPath}
        projectPath={projectPath}
        projectId={projectId}
        onOpenFile={openFile}
        onOpenExternal={(url) => void openUrl(url)}
      />
    </aside>
  );
}
