import type { Outcome } from "./outcome";

export interface ProjectRecord {
  id: string;
  name: string;
  status: string;
  /** The project folder, absolute, without a trailing separator. */
  last_path: string;
  /** Unix seconds. */
  created_at: number;
  updated_at: number;
}

export interface ProjectDetails {
  name?: string;
  description?: string;
  goals?: string;
  methods_used?: string;
  [field: string]: unknown;
}

export interface ProjectsBridge {
  /** Newest `updated_at` first. */
  getProjects(): Promise<ProjectRecord[]>;
  saveProject(record: ProjectRecord): Promise<boolean>;
  /** Merges the given fields; absent means unchanged. */
  projectUpdateDetails(id: string, fields: Partial<ProjectRecord> & ProjectDetails): Promise<boolean>;
  projectGetDetails(id: string): Promise<ProjectDetails | null>;
  /** Forgets the record; nothing on disk is deleted. */
  deleteProject(id: string): Promise<boolean>;
  ensureProjectStructure(folder: string): Promise<Outcome>;
  setActiveProjectDir(folder: string, id?: string): Promise<boolean>;
  launchVSCode(folder: string): Promise<Outcome>;
}
