import { nearestBox } from "./nearestBox";

/**
 * Keeps a dragged selection from jumping. Text stands in free places on a page, so beside and between the
 * lines the browser takes whatever comes last on the page as the nearest text. An empty element that fills
 * the page is nearer, and it always stands in the document beside the text that lies nearest to the pointer.
 */
export function steadySelection(root: HTMLElement): () => void {
  const filler = document.createElement("div");
  filler.className = "pdf-selection-filler";
  const stop = new AbortController();
  const { signal } = stop;
  let isDragging = false;

  const follow = ({ target, clientX: x, clientY: y }: PointerEvent): void => {
    const layer = target instanceof Element ? target.closest<HTMLElement>(".textLayer") : null;
    // On a text the browser needs no help.
    if (!isDragging || !layer || (target !== layer && target !== filler)) return;
    const nearest = nearestText(layer, x, y);
    if (!nearest) return;
    const { text, isPast } = nearest;
    if (isPast && text.nextSibling !== filler) text.after(filler);
    if (!isPast && text.previousSibling !== filler) text.before(filler);
  };
  root.addEventListener(
    "pointerdown",
    (event) => {
      if (event.button !== 0 || event.pointerType === "touch") return;
      isDragging = true;
      follow(event);
    },
    { signal },
  );
  root.addEventListener("pointermove", follow, { signal });
  const end = (): void => {
    isDragging = false;
    filler.remove();
  };
  for (const name of ["pointerup", "pointercancel", "blur"]) window.addEventListener(name, end, { signal });
  return () => {
    stop.abort();
    filler.remove();
  };
}

function nearestText(layer: HTMLElement, x: number, y: number): { text: Element; isPast: boolean } | null {
  const texts = [...layer.querySelectorAll(":scope > span")];
  const boxes = texts.map((text) => text.getBoundingClientRect());
  const box = nearestBox(boxes, x, y);
  if (!box) return null;
  const isPast = y > box.bottom || (y >= box.top && x > box.right);
  return { text: texts[boxes.indexOf(box)]!, isPast };
}
