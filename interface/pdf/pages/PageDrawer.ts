import type { PDFDocumentProxy } from "pdfjs-dist";
import type { PageSize } from "./column";
import type { DrawPlan } from "./drawPlan";
import type { PdfPageEntry } from "./PdfPageEntry";

/** Browsers draw nothing on a canvas that is larger, and the memory is better spent on more pages. */
const MOST_CANVAS_PIXELS = 32_000_000;

interface DrawerEvents {
  onDrawn(entry: PdfPageEntry): void;
  onFailed(entry: PdfPageEntry): void;
  /** The page is found to have this size, which may not be the one it was given. */
  onMeasured(entry: PdfPageEntry, size: PageSize): void;
  /** The page lost its canvas; whatever lies on it goes too. */
  onEvicted(entry: PdfPageEntry): void;
}

/** Keeps the wanted pages drawn, the most urgent first, and gives back the memory of the others. */
export class PageDrawer {
  plan: DrawPlan = { pages: [], atOnce: 0, most: 0 };
  private zoom = 0;
  /** Pages with a canvas, the one drawn last at the end. */
  private readonly drawn = new Set<PdfPageEntry>();
  private readonly running = new Set<PdfPageEntry>();
  /** The last canvas that was given back. Fresh memory costs more than clearing this. */
  private spare: HTMLCanvasElement | null = null;
  private isClosed = false;

  constructor(
    private readonly pdf: PDFDocumentProxy,
    private readonly entries: PdfPageEntry[],
    private readonly events: DrawerEvents,
  ) {}

  /** Pages that left the plan are given up, and their drawings go when there are too many. */
  draw(plan: DrawPlan, zoom: number): void {
    this.plan = plan;
    this.zoom = zoom;
    for (const entry of this.running) {
      if (!plan.pages.includes(entry.pageNum) || entry.task?.zoom !== zoom) entry.task?.cancel();
    }
    this.evict();
    this.next();
  }

  /** Gives back what only helps to draw more. */
  rest(): void {
    if (this.spare) free(this.spare);
    this.spare = null;
  }

  close(): void {
    this.isClosed = true;
    this.plan = { pages: [], atOnce: 0, most: 0 };
    for (const entry of this.running) entry.task?.cancel();
    for (const entry of [...this.drawn]) this.remove(entry);
    this.rest();
  }

  private next(): void {
    for (const number of this.plan.pages) {
      if (this.isClosed || this.running.size >= this.plan.atOnce) return;
      const entry = this.entries[number - 1];
      if (!entry || entry.renderedScale === this.zoom || entry.failed || this.running.has(entry)) continue;
      this.running.add(entry);
      void this.drawPage(entry, this.zoom).then(() => {
        this.running.delete(entry);
        this.next();
      });
    }
  }

  private async drawPage(entry: PdfPageEntry, zoom: number): Promise<void> {
    let isCancelled = false;
    let cancelRender = (): void => undefined;
    entry.task = {
      zoom,
      cancel() {
        isCancelled = true;
        cancelRender();
      },
    };
    try {
      const page = await this.pdf.getPage(entry.pageNum);
      if (isCancelled) return;
      const { width, height } = page.getViewport({ scale: 1 });
      this.events.onMeasured(entry, { width, height });
      const canvas = this.canvasFor(entry, zoom);
      const viewport = page.getViewport({ scale: canvas.width / entry.width });
      // The box has whole pixels, and the drawing fills it to the last one.
      const stretch = canvas.height / viewport.height;
      const task = page.render({ canvas, viewport, transform: [1, 0, 0, stretch, 0, 0] });
      cancelRender = () => task.cancel();
      await task.promise;
      if (isCancelled) return this.giveBack(canvas);
      if (entry.canvas) this.giveBack(entry.canvas);
      entry.wrapper.prepend(canvas);
      entry.wrapper.removeAttribute("aria-busy");
      entry.canvas = canvas;
      entry.renderedScale = zoom;
      this.drawn.delete(entry);
      this.drawn.add(entry);
      this.evict();
      this.events.onDrawn(entry);
    } catch (error) {
      if (isCancelled || this.isClosed) return;
      console.error("[PdfViewer] Page render failed:", error);
      this.showFailure(entry);
    } finally {
      entry.task = undefined;
    }
  }

  private showFailure(entry: PdfPageEntry): void {
    if (entry.canvas) return;
    entry.failed = true;
    entry.wrapper.removeAttribute("aria-busy");
    const words = document.createElement("p");
    words.className = "pdf-page-failure";
    words.textContent = `Page ${entry.pageNum} is damaged and cannot be shown.`;
    entry.wrapper.append(words);
    this.events.onFailed(entry);
  }

  private evict(): void {
    for (const entry of this.drawn) {
      if (this.drawn.size <= this.plan.most) return;
      if (!this.plan.pages.includes(entry.pageNum)) this.remove(entry);
    }
  }

  private remove(entry: PdfPageEntry): void {
    this.drawn.delete(entry);
    this.events.onEvicted(entry);
    if (entry.canvas) this.giveBack(entry.canvas);
    entry.canvas = undefined;
    entry.renderedScale = undefined;
    if (this.isClosed) return;
    entry.wrapper.setAttribute("aria-busy", "true");
    // The engine keeps what it needs to draw a page again; that is more than the drawing itself.
    this.pdf.getPage(entry.pageNum).then(
      (page) => page.cleanup(),
      () => undefined,
    );
  }

  private canvasFor({ width, height }: PdfPageEntry, zoom: number): HTMLCanvasElement {
    const shownWidth = Math.max(1, Math.round(width * zoom));
    const shownHeight = Math.max(1, Math.round(height * zoom));
    const density = Math.min(
      2,
      window.devicePixelRatio || 1,
      Math.sqrt(MOST_CANVAS_PIXELS / (shownWidth * shownHeight)),
    );
    const canvas = this.spare ?? document.createElement("canvas");
    this.spare = null;
    // This clears it too.
    canvas.width = Math.max(1, Math.round(shownWidth * density));
    canvas.height = Math.max(1, Math.round(shownHeight * density));
    return canvas;
  }

  private giveBack(canvas: HTMLCanvasElement): void {
    canvas.remove();
    if (this.spare || this.isClosed) free(canvas);
    else this.spare = canvas;
  }
}

/** Gives the memory back at once instead of when the collector comes round. */
function free(canvas: HTMLCanvasElement): void {
  canvas.width = 0;
  canvas.height = 0;
}
