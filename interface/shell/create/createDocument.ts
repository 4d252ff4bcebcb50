/*
 * Makes the file for a title and opens it in the workspace. For a document, the folder, ending and
 * first text come from newFiles; the folder is made, the path checked and the text written, in
 * that order. A notebook is left to the host in one call, and its answer says which file to open.
 */
import { joinPath } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";
import { useProjects } from "../projects/useProjects";
import { openFile } from "../workspace/openThings";
import { fileNameFor, newFiles, type NewFileKind } from "./newDocuments";

/** Writes a new document into its kind's folder and opens it. Nothing that exists is written over. */
export async function createDocument(kind: NewFileKind, title: string): Promise<void> {
  const project = useProjects.getState().folder;
  // Without a project folder there is no place to write to.
  if (!project) return;
  const { folder, extension, content } = newFiles[kind];
  const name = fileNameFor(title, extension);
  const path = joinPath(project, folder, name);
  const made = await bridge().createFolder?.(project, folder);
  // Only logged, since the write below reports its own failure to the user.
  if (made && !made.success) console.error("Failed to create folders:", made.error);
  if (await bridge().fileExists?.(path)) {
    return notice(
      kind === "markdown"
        ? `A note with the name "${name}" already exists. Please choose a different title.`
        : `"${name}" already exists in ${folder}/. Pick a different name, or open it from the list.`,
    );
  }
  // The second argument is the name without its ending: "Paper.tex" gives "Paper".
  const written = await bridge().writeFile?.(path, content(title, name.slice(0, -extension.length)));
  if (written?.success) return openFile({ name, path });
  const what = kind === "markdown" ? "markdown document" : "document";
  notice(`Failed to create the ${what}: ${written?.error ?? "Unknown error"}`);
}

/** The host makes a notebook's file: it belongs to the notebook's own records. */
export async function createNotebook(title: string): Promise<void> {
  const { active, folder } = useProjects.getState();
  const answer = await bridge().notebookCreate?.({
    projectId: active?.id ?? "",
    projectDir: folder ?? "",
    title,
  });
  // The title in the host's answer goes before the typed one.
  if (answer?.success) openFile({ name: `${answer.title || title}.rnb`, path: answer.filePath });
  else if (answer?.error) notice(`Failed to create notebook: ${answer.error}`);
}
