import type { PDFDocumentProxy, PDFPageProxy } from "pdfjs-dist";
import { pageOfDestination, type Destination } from "../document/destination";
import { columnOf, type Column, type PageSize } from "./column";
import { planDrawing, type Reading } from "./drawPlan";
import type { PageMark } from "./findMarks";
import { PageDrawer } from "./PageDrawer";
import { PageLayers } from "./PageLayers";
import type { PdfPageEntry } from "./PdfPageEntry";

interface PagesEvents {
  /** Pages turned out to have other sizes; `apply` lays them out. */
  onMeasured(apply: () => void): void;
  onFollow(destination: Destination): void;
}

/** So many sizes are asked at a time: a page that has to be drawn meanwhile waits a few ms at most. */
const MEASURED_AT_ONCE = 40;

/** The boxes of so many pages before and after the current one are there, drawn or not. */
const NEAR = 24;

/**
 * The pages of one open document as a column of boxes. Only those near the view are in the page's tree,
 * and fewer are drawn, so that a book of thousands costs no more than a paper.
 */
export class DocumentPages {
  readonly element = document.createElement("div");
  readonly entries: PdfPageEntry[];
  column: Column;
  private readonly drawer: PageDrawer;
  /** The entries whose boxes are in the tree, in document order. */
  private present: PdfPageEntry[] = [];
  /** Called after every page that was drawn or could not be. */
  private readonly waiting = new Set<() => void>();
  private marks = new Map<number, PageMark[]>();
  private reading: Reading = { first: 1, last: 1, current: 1, direction: 1, lead: 0 };
  private isCalm = true;
  private isClosed = false;

  /** Until they are measured, all pages are taken to be as large as the first. */
  constructor(
    private readonly pdf: PDFDocumentProxy,
    firstSize: PageSize,
    zoom: number,
    private readonly events: PagesEvents,
  ) {
    this.element.className = "pdf-pages";
    this.entries = Array.from({ length: pdf.numPages }, (_none, index) => ({
      pageNum: index + 1,
      wrapper: pageBox(index + 1),
      width: firstSize.width,
      height: firstSize.height,
    }));
    this.column = columnOf(this.entries, zoom);
    this.layOut();
    this.drawer = new PageDrawer(pdf, this.entries, {
      onDrawn: (entry) => {
        this.wake();
        this.addLayers(entry);
      },
      onFailed: () => this.wake(),
      onMeasured: (entry, size) => this.applySizes([{ entry, size }]),
      onEvicted: (entry) => this.removeLayers(entry),
    });
  }

  setZoom(zoom: number): void {
    this.column = columnOf(this.entries, zoom);
    this.layOut();
  }

  /** Draws what is in view and near it. Layers wait while the pages only rush by. */
  look(reading: Reading, isCalm: boolean): void {
    this.reading = reading;
    this.isCalm = isCalm;
    this.bringBoxes(reading.current);
    const { zoom } = this.column;
    const { width, height } = this.entries[reading.current - 1]!;
    const density = Math.min(2, window.devicePixelRatio || 1);
    const pixels = width * height * (zoom * density) ** 2;
    this.drawer.draw(planDrawing(reading, this.entries.length, pixels), zoom);
    if (!isCalm) return;
    for (let page = reading.first; page <= reading.last; page += 1) this.addLayers(this.entries[page - 1]!);
  }

  /** Draws a page that will probably be gone to, before the others. */
  prepare(page: number): void {
    const { pages, ...plan } = this.drawer.plan;
    this.drawer.draw({ ...plan, pages: [page, ...pages] }, this.column.zoom);
  }

  /** Keeps only what was in view, while the view is hidden. */
  rest(): void {
    const { first, last } = this.reading;
    const pages = Array.from({ length: last - first + 1 }, (_none, step) => first + step);
    this.drawer.draw({ pages, atOnce: 1, most: pages.length }, this.column.zoom);
    this.drawer.rest();
  }

  /** Resolves when these pages are drawn, or have said that they cannot be. */
  async whenDrawn(first: number, last: number): Promise<void> {
    const pages = this.entries.slice(first - 1, last);
    while (!this.isClosed && !pages.every(isSettled)) await this.nextSettled();
  }

  async whenAnyDrawn(): Promise<void> {
    while (!this.isClosed && !this.entries.some(isSettled)) await this.nextSettled();
  }

  /** Asks for the true size of every page, which also spares the first jump to it a part of the way. */
  async measure(): Promise<void> {
    for (let from = 0; from < this.entries.length && !this.isClosed; from += MEASURED_AT_ONCE) {
      const batch = this.entries.slice(from, from + MEASURED_AT_ONCE);
      const sizes = await Promise.all(batch.map((entry) => this.sizeOf(entry)));
      this.applySizes(batch.map((entry, index) => ({ entry, size: sizes[index]! })));
    }
  }

  mark(marks: Map<number, PageMark[]>): void {
    this.marks = marks;
    for (const entry of this.present) entry.layers?.mark(marks.get(entry.pageNum) ?? []);
  }

  close(): void {
    this.isClosed = true;
    this.drawer.close();
    this.wake();
    this.element.remove();
  }

  private applySizes(measured: { entry: PdfPageEntry; size: PageSize }[]): void {
    const changes = measured.filter(
      ({ entry, size }) => size.width !== entry.width || size.height !== entry.height,
    );
    if (changes.length === 0 || this.isClosed) return;
    this.events.onMeasured(() => {
      for (const { entry, size } of changes) {
        entry.width = size.width;
        entry.height = size.height;
      }
      this.setZoom(this.column.zoom);
    });
  }

  private nextSettled(): Promise<void> {
    return new Promise((resolve) => this.waiting.add(resolve));
  }

  private wake(): void {
    for (const resolve of this.waiting) resolve();
    this.waiting.clear();
  }

  private async sizeOf(entry: PdfPageEntry): Promise<PageSize> {
    try {
      const { width, height } = (await this.pdf.getPage(entry.pageNum)).getViewport({ scale: 1 });
      return { width, height };
    } catch (error) {
      // The box keeps its place, and says what is wrong when it comes into view.
      if (!this.isClosed) console.error(`[PdfViewer] Could not measure page ${entry.pageNum}:`, error);
      return entry;
    }
  }

  private addLayers(entry: PdfPageEntry): void {
    const { first, last } = this.reading;
    const isInView = entry.pageNum >= first && entry.pageNum <= last;
    if (!this.isCalm || !isInView || !entry.canvas || entry.layers) return;
    const add = (page: PDFPageProxy): void => {
      if (this.isClosed || !entry.canvas || entry.layers) return;
      entry.layers = new PageLayers(entry.wrapper, page, {
        onText: () => entry.layers?.mark(this.marks.get(entry.pageNum) ?? []),
        onFollow: this.events.onFollow,
        pageOf: (destination) => pageOfDestination(this.pdf, destination),
      });
    };
    // It fails only when the document is closed meanwhile.
    this.pdf.getPage(entry.pageNum).then(add, () => undefined);
  }

  /** A selection, and a caret that may become one, keeps its text however far away the view has gone. */
  private removeLayers(entry: PdfPageEntry): void {
    if (!this.isClosed && holdsSelectionEnd(entry.wrapper)) return;
    entry.layers?.remove();
    entry.layers = undefined;
  }

  /** Sees to it that the boxes around a page are there, and that distant ones without a drawing are not. */
  private bringBoxes(page: number): void {
    const isThere = (entry: PdfPageEntry): boolean => entry.wrapper.parentNode === this.element;
    // Boxes are brought by the dozen, not at every page that goes by.
    if (this.around(page, NEAR / 2).every(isThere)) return;
    const near = new Set(this.around(page, NEAR));
    for (const entry of this.present) {
      if (!entry.canvas && !near.has(entry)) this.removeLayers(entry);
      if (entry.canvas || entry.layers) near.add(entry);
      else if (!near.has(entry)) entry.wrapper.remove();
    }
    this.present = [...near].toSorted((a, b) => a.pageNum - b.pageNum);
    // Boxes that are there stay untouched: a selection may run through them.
    let following: HTMLElement | null = null;
    for (const entry of this.present.toReversed()) {
      if (!isThere(entry)) {
        this.placeBox(entry);
        this.element.insertBefore(entry.wrapper, following);
      }
      following = entry.wrapper;
    }
  }

  private around(page: number, distance: number): PdfPageEntry[] {
    return this.entries.slice(Math.max(0, page - 1 - distance), page + distance);
  }

  private layOut(): void {
    const { zoom, width, height } = this.column;
    this.element.style.setProperty("--pdf-zoom", String(zoom));
    this.element.style.width = `${width}px`;
    this.element.style.height = `${height}px`;
    for (const entry of this.present) this.placeBox(entry);
  }

  private placeBox({ wrapper, pageNum }: PdfPageEntry): void {
    const { tops, widths, heights } = this.column;
    wrapper.style.top = `${tops[pageNum - 1]}px`;
    wrapper.style.width = `${widths[pageNum - 1]}px`;
    wrapper.style.height = `${heights[pageNum - 1]}px`;
  }
}

function isSettled(entry: PdfPageEntry): boolean {
  return entry.canvas !== undefined || entry.failed === true;
}

function holdsSelectionEnd(box: HTMLElement): boolean {
  const { anchorNode = null, focusNode = null } = window.getSelection() ?? {};
  return box.contains(anchorNode) || box.contains(focusNode);
}

function pageBox(page: number): HTMLElement {
  const box = document.createElement("div");
  box.className = "pdf-page";
  box.dataset.pageNumber = String(page);
  box.setAttribute("role", "group");
  box.setAttribute("aria-label", `Page ${page}`);
  box.setAttribute("aria-busy", "true");
  return box;
}
