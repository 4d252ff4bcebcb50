import type { Canvas } from "../../state/canvas";
import { notebookInUse } from "../../state/notebookInUse";

const EDITABLE = "input, textarea, select, [contenteditable]:not([contenteditable='false'])";

/** Whether what is copied or pasted now concerns the page, and no text field, other pane or other notebook. */
export function isMeantForPage({ viewport }: Canvas, { target }: Event): boolean {
  const notebook = notebookInUse();
  if (!notebook?.contains(viewport.scroller())) return false;
  if (!(target instanceof Element) || target === document.body) return true;
  return notebook.contains(target) && !target.closest(EDITABLE);
}
