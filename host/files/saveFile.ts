import { stat } from "node:fs/promises";
import path from "node:path";
import type { Outcome } from "../../bridge/outcome";
import { relativeTo } from "../../bridge/rules/paths";
import { attempt } from "../sentence";
import { makeFolder } from "./change";
import { writeWhole } from "./writeWhole";

/** Rejects for a place in a project that was moved away: it must not come back as a folder with one file. */
export async function refuseInGoneProject(file: string, projectFolder?: string): Promise<void> {
  if (projectFolder === undefined || relativeTo(projectFolder, file) === null) return;
  if (!(await stat(projectFolder).catch(() => null))) throw new Error("the project's folder is not there.");
}

/** Replaces a user's file, with the folders that it needs. Rejects when nothing was written. */
export async function writeUserFile(
  file: string,
  content: string | Uint8Array,
  projectFolder?: string,
): Promise<{ success: true }> {
  await refuseInGoneProject(file, projectFolder);
  await makeFolder(path.dirname(file));
  await writeWhole(file, content);
  return { success: true };
}

/** The same, with an answer that says how it went. */
export function saveFile(
  file: string,
  content: string | Uint8Array,
  projectFolder?: string,
): Promise<Outcome> {
  return attempt(`${path.basename(file)} could not be saved`, () =>
    writeUserFile(file, content, projectFolder),
  );
}
