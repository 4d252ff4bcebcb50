/*
 * Keeps the stored heights of blocks in step with what the screen shows, and moves the flow to
 * match. Observed sizes gather in `queued`, and one timed pass of `apply` turns them into a new
 * list, which goes through `replaceCurrentStep` and so adds no step to undo. The width of the view
 * takes a second, debounced path that ends in the same reflow. Both paths share `columnWidth` and
 * leave the list alone while a pointer is down.
 */
import { flowColumnWidth, isConvertedInkBlock, pushDownAfterGrowth, reflowFlowBlocks } from "../model/flow";
import type { CanvasObject } from "../model/objects";
import type { Canvas } from "./canvas";

/** Blocks of other types take their height from the notebook. */
const OWN_HEIGHT: ReadonlySet<string> = new Set(["sketch", "image", "shape"]);
const TOLERANCE = 6;
const COLUMN_TOLERANCE = 2;
const GESTURE_PAUSE = 150;
const WIDTH_PAUSE = 120;

/** Follows how high blocks are on the screen, and makes those below them give way. */
export interface Measuring {
  /** Returns what ends it. */
  watchBlock(block: CanvasObject, element: HTMLElement): () => void;
  watchView(scroller: HTMLElement): () => void;
  close(): void;
}

export function createMeasuring({ store, objects, pointer }: Pick<Canvas, "store" | "objects" | "pointer">): Measuring {
  const queued = new Map<string, number>();
  const applied = new Map<string, number>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let widthTimer: ReturnType<typeof setTimeout> | undefined;
  let columnWidth: number | undefined;

  /** Objects without a section stand in the first one. */
  const cellOf = (object: CanvasObject): string | null =>
    object.cellId ?? store.getState().cells[0]?.id ?? null;

  function apply(): void {
    // Cleared first, because the observer starts a new pass only when no timer is set.
    timer = undefined;
    if (queued.size === 0) return;
    // A drag ends with the sizes that it began with.
    if (pointer.id !== null) {
      timer = setTimeout(apply, GESTURE_PAUSE);
      return;
    }
    const previousHeights = new Map<string, number>();
    const grown: string[] = [];
    let list = store.getState().objects;
    for (const [id, height] of queued) {
      const block = objects.byId.get(id);
      // With 100 applied, 105 is passed over and 106 goes through. A first measurement goes
      // through because its difference is infinite. A height of 0, as an undisplayed element
      // reports, is never stored.
      if (!block || height <= 0 || Math.abs((applied.get(id) ?? -Infinity) - height) < TOLERANCE) continue;
      applied.set(id, height);
      // Noted before the next check, so that converted ink pushes down what is below it even when
      // its stored height already fits.
      if (isConvertedInkBlock(block)) grown.push(id);
      if (Math.abs(block.height - height) < TOLERANCE) continue;
      if (block.height > 0) previousHeights.set(id, block.height);
      // `indexOf` goes by identity. That works because an id is queued once, so this block has not
      // been replaced in the list yet.
      list = list.with(list.indexOf(block), { ...block, height });
    }
    queued.clear();
    list = reflowFlowBlocks(list, { cellOf, columnWidth, previousHeights });
    for (const id of grown) list = pushDownAfterGrowth(list, id, cellOf);
    if (list !== store.getState().objects) objects.replaceCurrentStep(list);
  }

  const observer = new ResizeObserver((entries) => {
    for (const { target, borderBoxSize } of entries) {
      const id = target instanceof HTMLElement ? target.dataset.canvasObject : undefined;
      if (id) queued.set(id, Math.round(borderBoxSize[0]?.blockSize ?? 0));
    }
    timer ??= setTimeout(apply);
  });

  function reflowToWidth(width: number): void {
    if (Math.abs((columnWidth ?? 0) - width) < COLUMN_TOLERANCE) return;
    columnWidth = width;
    // The new width is kept all the same, and the next `apply` that has queued heights reflows to
    // it.
    if (pointer.id !== null) return;
    const { objects: list } = store.getState();
    const next = reflowFlowBlocks(list, { cellOf, columnWidth });
    if (next !== list) objects.replaceCurrentStep(next);
  }

  return {
    watchBlock(block, element) {
      if (OWN_HEIGHT.has(block.type)) return () => undefined;
      observer.observe(element);
      return () => {
        observer.unobserve(element);
        queued.delete(block.id);
        // A block that is watched again is then measured as if it were new.
        applied.delete(block.id);
      };
    },
    watchView(scroller) {
      const view = new ResizeObserver(() => {
        clearTimeout(widthTimer);
        widthTimer = setTimeout(() => reflowToWidth(flowColumnWidth(scroller.clientWidth)), WIDTH_PAUSE);
      });
      view.observe(scroller);
      return () => view.disconnect();
    },
    close() {
      clearTimeout(timer);
      clearTimeout(widthTimer);
      observer.disconnect();
    },
  };
}
