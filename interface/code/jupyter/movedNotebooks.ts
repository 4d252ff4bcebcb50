import { onFileMoved } from "../../shared/files/fileMoves";
import { Notebook } from "./notebook";

/** By their new paths. A renamed file gets a new pane, in which its notebook goes on with its variables. */
const moved = new Map<string, Notebook>();

export function notebookAt(path: string, projectId: string): Notebook {
  return moved.get(path) ?? new Notebook(path, projectId);
}

/** Opens the notebook, unless it has come from another path. Answers what to do when its pane goes. */
export function keepOpen(notebook: Notebook, path: string): () => void {
  if (!moved.delete(path)) void notebook.open();
  let hasMoved = false;
  const stop = onFileMoved(path, (newPath) => {
    if (!newPath.endsWith(".ipynb")) return;
    hasMoved = true;
    notebook.moveTo(newPath);
    moved.set(newPath, notebook);
  });
  return () => {
    stop();
    if (!hasMoved) notebook.close();
  };
}
