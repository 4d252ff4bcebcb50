import { flowColumnWidth, isFlowBlock, reflowFlowBlocks } from "../../model/flow";
import { nowInSeconds, type CanvasObject } from "../../model/objects";
import type { Canvas } from "../../state/canvas";
import { cellFinder } from "./cellFinder";
import { keepInView } from "./keepInView";
import { RoomBelow } from "./RoomBelow";

/** Growth by less leaves a block's height as it is. */
const TOLERANCE = 6;
const GESTURE_PAUSE = 150;
const WIDTH_PAUSE = 120;
const SMALLEST_WIDENING = 2;

/** Pictures and shapes have the height that the user gave them. */
const OWN_HEIGHT = new Set(["sketch", "image", "shape"]);

/** Writes the heights that blocks really have back into them, so that what follows makes room. */
export class Measuring {
  private readonly elements = new Map<string, HTMLElement>();
  /** Measured since the heights were last written. */
  private readonly queued = new Map<string, number>();
  /** What was written last. */
  private readonly applied = new Map<string, number>();
  private readonly sizes: ResizeObserver;
  private readonly widths: ResizeObserver;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private widthTimer: ReturnType<typeof setTimeout> | undefined;
  private columnWidth = 0;
  private readonly room = new RoomBelow();
  /** Blocks that were measured before. */
  private readonly known = new Set<string>();
  /** The first new block of a page is there a moment before this. */
  private readonly openedAt = nowInSeconds() - 1;

  constructor(private readonly canvas: Canvas) {
    this.sizes = new ResizeObserver((entries) => {
      for (const { target } of entries) {
        const element = target as HTMLElement;
        const id = element.dataset.canvasObject ?? "";
        if (this.elements.get(id) !== element) continue;
        this.queued.set(id, element.offsetHeight);
        keepInView(canvas, id, element);
      }
      this.schedule(0);
    });
    this.widths = new ResizeObserver(([entry]) => {
      clearTimeout(this.widthTimer);
      const width = entry?.contentRect.width ?? 0;
      if (width > 0) this.widthTimer = setTimeout(() => this.reflowTo(flowColumnWidth(width)), WIDTH_PAUSE);
    });
  }

  /** Measures a block's frame for as long as it is shown. */
  watch(id: string, type: string, element: HTMLElement): () => void {
    const view = this.canvas.viewport.scroller();
    // Observing it again changes nothing.
    if (view) this.widths.observe(view);
    if (OWN_HEIGHT.has(type)) return () => undefined;
    this.elements.set(id, element);
    this.sizes.observe(element);
    return () => {
      this.sizes.unobserve(element);
      if (this.elements.get(id) !== element) return;
      this.elements.delete(id);
      this.queued.delete(id);
      this.applied.delete(id);
    };
  }

  close(): void {
    clearTimeout(this.timer);
    clearTimeout(this.widthTimer);
    this.sizes.disconnect();
    this.widths.disconnect();
  }

  private schedule(delay: number): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      this.apply();
    }, delay);
  }

  private apply(): void {
    if (this.queued.size === 0) return;
    // Nothing moves under a pointer that moves or resizes something.
    if (this.canvas.pointer.id !== null) {
      this.schedule(GESTURE_PAUSE);
      return;
    }
    const { objects, store } = this.canvas;
    const heights = new Map<string, number>();
    const previousHeights = new Map<string, number>();
    /** Where each block ended before, counted from its top: what begins below that has to make room. */
    const ends = new Map<string, number>();
    for (const [id, height] of this.queued) {
      const block = objects.byId.get(id);
      if (!block || height <= 0 || Math.abs((this.applied.get(id) ?? -TOLERANCE) - height) < TOLERANCE)
        continue;
      this.applied.set(id, height);
      const hasOtherHeight = Math.abs(block.height - height) >= TOLERANCE;
      if (hasOtherHeight) {
        heights.set(id, height);
        previousHeights.set(id, block.height);
      }
      const age = this.ageOf(block);
      if (isFlowBlock(block) || age === "old") continue;
      // Text that was just read stands on whatever followed the ink or the picture closely.
      if (age === "new" && block.content.sourceCount !== undefined) ends.set(id, 0);
      else if (hasOtherHeight) ends.set(id, block.height);
    }
    this.queued.clear();
    if (heights.size === 0 && ends.size === 0) return;
    const cellOf = cellFinder(store.getState().cells);
    objects.replaceCurrentStep((list) => {
      let next = list;
      if (heights.size > 0) {
        next = list.map((object) => {
          const height = heights.get(object.id);
          return height === undefined ? object : { ...object, height };
        });
      }
      next = reflowFlowBlocks(next, { cellOf, columnWidth: this.columnWidth, previousHeights });
      for (const [id, end] of ends) next = this.room.adjust(next, id, end, cellOf);
      return next;
    });
  }

  /**
   * The first measure of an old block only tells that fonts differ: opening a notebook moves nothing, nor
   * what was written across a block.
   */
  private ageOf({ id, createdAt }: CanvasObject): "old" | "new" | "known" {
    if (this.known.has(id)) return "known";
    this.known.add(id);
    return createdAt >= this.openedAt ? "new" : "old";
  }

  private reflowTo(columnWidth: number): void {
    if (Math.abs(columnWidth - this.columnWidth) < SMALLEST_WIDENING) return;
    this.columnWidth = columnWidth;
    if (this.canvas.pointer.id !== null) return;
    const cellOf = cellFinder(this.canvas.store.getState().cells);
    this.canvas.objects.replaceCurrentStep((list) => reflowFlowBlocks(list, { cellOf, columnWidth }));
  }
}
