import type { ProjectRecord } from "../../../bridge/projects";
import { Button } from "../../shared/controls";

export interface ProjectLauncherProps {
  projects: ProjectRecord[];
  activeProjectId?: string;
  onOpenProject(project: ProjectRecord): void;
  onCreateProject(): void;
  onOpenFolder(): void;
  onRenameProject(id: string, name: string): void;
  onDeleteProject(id: string): void;
  onRelocateProject(project: ProjectRecord): void;
  onReveal?(path: string): void;
  /** Back to the open project. */
  onClose?(): void;
}

export function ProjectLauncher({ projects, ...on }: ProjectLauncherProps) {
  return (
    <main className="m-auto flex max-w-xl flex-col gap-2 p-8">
      <Button onClick={on.onCreateProject}>New project</Button>
      <Button onClick={on.onOpenFolder}>Open folder</Button>
      {projects.map((project) => (
        <Button key={project.id} onClick={() => on.onOpenProject(project)}>
          {project.name}
        </Button>
      ))}
    </main>
  );
}
