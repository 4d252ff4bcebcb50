import type { ProjectRecord } from "../../../bridge/projects";
import { bridge } from "../../shared/bridge/bridge";

/** Keeps which project the next session offers first. */
export async function saveLastProject(project: ProjectRecord | null): Promise<void> {
  await Promise.all([
    bridge().saveAppData?.("lastProjectId", project?.id ?? null),
    bridge().saveAppData?.("lastProject", project?.last_path ?? null),
  ]);
}
