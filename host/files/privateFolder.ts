import { realpath } from "node:fs/promises";
import path from "node:path";
import { isPrivatePath } from "../../bridge/rules/paths";

/**
 * Whether a file lies in the project's private folder, by whatever way its path leads there: links and
 * ".." count. Everything that may reach a model is tested with this.
 */
export async function isPrivateFile(file: string, project: string | null | undefined): Promise<boolean> {
  if (!project) return false;
  const full = path.resolve(project, file);
  return isPrivatePath(full, project) || isPrivatePath(await realPathOf(full), await realPathOf(project));
}

/** Without links, also for a file that is not there yet. */
export async function realPathOf(file: string): Promise<string> {
  try {
    return await realpath(file);
  } catch {
    const folder = path.dirname(file);
    return folder === file ? file : path.join(await realPathOf(folder), path.basename(file));
  }
}
