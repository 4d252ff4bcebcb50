/**
 * Keeps a dragged selection from jumping. Text stands in free places on a page, so between two lines the
 * browser finds the end of the page as the nearest text. An empty element that fills the page, and comes
 * right beside the selection's end in the document, is nearer.
 */
export function steadySelection(root: HTMLElement): () => void {
  const filler = document.createElement("div");
  filler.className = "pdf-selection-filler";
  const stop = new AbortController();
  const { signal } = stop;
  let isDragging = false;

  root.addEventListener(
    "pointerdown",
    (event) => {
      const layer = event.target instanceof Element ? event.target.closest(".textLayer") : null;
      if (!layer || event.button !== 0) return;
      isDragging = true;
      layer.append(filler);
    },
    { signal },
  );
  const end = (): void => {
    isDragging = false;
    filler.remove();
  };
  for (const name of ["pointerup", "pointercancel", "blur"]) window.addEventListener(name, end, { signal });

  document.addEventListener(
    "selectionchange",
    () => {
      const selection = isDragging ? document.getSelection() : null;
      const focus = selection?.focusNode;
      const element = focus instanceof Element ? focus : focus?.parentElement;
      const text = element?.closest<HTMLElement>(".textLayer > span");
      if (!selection || !text || !root.contains(text)) return;
      const isBackwards = selection.direction === "backward";
      const neighbour = isBackwards ? text.previousSibling : text.nextSibling;
      if (neighbour === filler) return;
      if (isBackwards) text.before(filler);
      else text.after(filler);
    },
    { signal },
  );
  return () => {
    stop.abort();
    filler.remove();
  };
}
