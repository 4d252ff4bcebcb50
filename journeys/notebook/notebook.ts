/*
 * Puts canvas notebooks into a workspace as files, opens them through the file tree and reads
 * their objects back. A notebook has to be written before it is opened by the same name.
 */
import type { Locator, Page } from "@playwright/test";
import type { CanvasObject } from "../../bridge/notebooks";
import { expect, openProject, type Workspace } from "../support/workspace";

const FOLDER = "My Notebooks";

/** Writes a notebook file with these objects. Answers its path in the project. */
export async function writeNotebook(
  workspace: Workspace,
  name: string,
  objects: CanvasObject[],
): Promise<string> {
  const file = `${FOLDER}/${name}.rnb`;
  await workspace.write(file, JSON.stringify({ id: `nb_${name}`, title: name, version: "2.0", objects }));
  return file;
}

export async function objectsIn(workspace: Workspace, file: string): Promise<CanvasObject[]> {
  // Takes what is on disk at this moment, so a caller who awaits a save has to poll.
  return (JSON.parse(await workspace.read(file)) as { objects: CanvasObject[] }).objects;
}

/** Opens the project and the notebook in it. Answers the notebook's pane. */
export async function openNotebook(page: Page, workspace: Workspace, name: string): Promise<Locator> {
  await openProject(page, workspace);
  const tree = page.getByRole("tree", { name: "Files" });
  // The notebook's row is looked for after this click, so the folder has to be closed before.
  await tree.getByRole("treeitem", { name: FOLDER }).click();
  await tree.getByRole("treeitem", { name: `${name}.rnb` }).click();
  const notebook = page.getByRole("tabpanel", { name: `${name}.rnb` });
  // Waits for the title, so the caller gets a pane whose notebook has loaded.
  await expect(notebook.getByRole("textbox", { name: "Notebook Title" })).toHaveValue(name);
  return notebook;
}

export function block(id: string, type: string, place: Partial<CanvasObject>, content: object): CanvasObject {
  const common = { x: 40, y: 40, width: 400, height: 120, zIndex: 1, isEditing: false, createdAt: 1 };
  // The given place wins over the common values: { y: 300 } moves the block down and leaves x at
  // 40.
  return { id, type, ...common, ...place, content: { ...content } };
}
