import { draggedPicture } from "../../../shared/pictures/draggedPicture";
import type { Canvas } from "../../state/canvas";
import { isMeantForPage } from "./meantForPage";
import { addPicture, addPictureAt, isPicturePath } from "./newBlocks";

/** Takes pictures that are dropped on the page, or pasted while no text field has the keyboard. */
export function listenForPictures(canvas: Canvas): () => void {
  const isOnPage = ({ target }: Event): boolean =>
    canvas.viewport.scroller()?.contains(target as Node | null) ?? false;

  const over = (event: DragEvent): void => {
    // What is dragged can be read only once it is dropped.
    const types = event.dataTransfer?.types ?? [];
    const mayFit = types.includes("Files") || types.includes("text/plain") || draggedPicture() !== null;
    if (isOnPage(event) && mayFit) event.preventDefault();
  };
  const drop = (event: DragEvent): void => {
    if (!isOnPage(event) || !event.dataTransfer) return;
    const at = canvas.viewport.pagePoint(event);
    const ownPicture = draggedPicture();
    const pictures = ownPicture ? [ownPicture] : picturesOf(event.dataTransfer.files);
    // The file explorer drags paths.
    const path = event.dataTransfer.getData("text/plain");
    if (pictures.length === 0 && !isPicturePath(path)) return;
    event.preventDefault();
    void (pictures.length > 0 ? addAll(canvas, pictures, at) : addPictureAt(canvas, path, at));
  };
  const paste = (event: ClipboardEvent): void => {
    const pictures = picturesOf(event.clipboardData?.files);
    if (event.defaultPrevented || pictures.length === 0 || !isMeantForPage(canvas, event)) return;
    event.preventDefault();
    void addAll(canvas, pictures, null);
  };

  const listeners = new AbortController();
  const { signal } = listeners;
  // Before the window's own handling, which refuses every drop that nobody has taken.
  window.addEventListener("dragover", over, { capture: true, signal });
  window.addEventListener("drop", drop, { capture: true, signal });
  window.addEventListener("paste", paste, { signal });
  return () => listeners.abort();
}

function picturesOf(files: FileList | undefined): File[] {
  return [...(files ?? [])].filter((file) => file.type.startsWith("image/"));
}

async function addAll(canvas: Canvas, files: File[], at: { x: number; y: number } | null): Promise<void> {
  for (const [index, file] of files.entries()) {
    await addPicture(canvas, file, at && { x: at.x + index * 24, y: at.y + index * 24 });
  }
}
