const EDITABLE = "input, textarea, [contenteditable]:not([contenteditable='false'])";

/** Text that is dragged into a field or an editor belongs there. */
function isTextForField({ dataTransfer, target }: DragEvent): boolean {
  const isFile = dataTransfer?.types.includes("Files") ?? false;
  return !isFile && target instanceof Element && target.closest(EDITABLE) !== null;
}

/** A file dropped where nothing takes it would otherwise replace the whole page. */
export function refuseStrayDrops(): void {
  document.addEventListener("dragover", (event) => {
    if (event.defaultPrevented || isTextForField(event)) return;
    event.preventDefault();
    if (event.dataTransfer) event.dataTransfer.dropEffect = "none";
  });
  document.addEventListener("drop", (event) => {
    if (!event.defaultPrevented && !isTextForField(event)) event.preventDefault();
  });
}
