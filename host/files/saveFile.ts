import { stat } from "node:fs/promises";
import path from "node:path";
import type { Outcome } from "../../bridge/outcome";
import { relativeTo } from "../../bridge/rules/paths";
import { attempt } from "../sentence";
import { makeFolder } from "./change";
import { writeWhole } from "./writeWhole";

/**
 * Replaces a user's file, with the folders that it needs, and answers how that went. A project that was
 * moved away, or whose disk is gone, is not begun anew for one file.
 */
export function saveFile(
  file: string,
  content: string | Uint8Array,
  projectFolder?: string,
): Promise<Outcome> {
  return attempt(`${path.basename(file)} could not be saved`, async () => {
    const isInProject = projectFolder !== undefined && relativeTo(projectFolder, file) !== null;
    if (isInProject && !(await stat(projectFolder).catch(() => null))) {
      throw new Error("the project's folder is not there.");
    }
    await makeFolder(path.dirname(file));
    await writeWhole(file, content);
    return { success: true as const };
  });
}
