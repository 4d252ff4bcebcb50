import { create } from "zustand";
import type { ProjectRecord } from "../../../bridge/projects";

interface ProjectsState {
  /** Newest use first. */
  projects: ProjectRecord[];
  /** The open project, or the last one while the projects home is in front. */
  active: ProjectRecord | null;
  /** The open project's folder; null while there is none, or while the last one's folder is missing. */
  folder: string | null;
}

/** The known projects and the open one. Changed by what `projectActions.ts` offers. */
export const useProjects = create<ProjectsState>(() => ({ projects: [], active: null, folder: null }));
