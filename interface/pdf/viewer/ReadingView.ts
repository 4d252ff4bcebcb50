import type { PDFDocumentProxy } from "pdfjs-dist";
import { spotOfDestination, type Destination } from "../document/destination";
import {
  currentPageOf,
  leftShowing,
  pagesBetween,
  placeAt,
  pointAt,
  scrollTopOf,
  spotOf,
  type PagePoint,
  type Place,
  type Spot,
} from "../pages/column";
import type { DocumentPages } from "../pages/DocumentPages";
import type { Reading } from "../pages/drawPlan";
import type { PageMark } from "../pages/findMarks";
import { FIRST_ZOOM, zoomNear } from "../pages/zoom";

/** What the toolbar shows of the view. */
export interface ReadingState {
  /** 0 while no document is open. */
  pageCount: number;
  currentPage: number;
  zoom: number;
  /** The page that a link was followed from, or null. */
  backTo: number | null;
}

const NOTHING_OPEN: ReadingState = { pageCount: 0, currentPage: 1, zoom: FIRST_ZOOM, backTo: null };
/** A view that stood still for so long is being read. */
const CALM_AFTER = 90;
/** From the order to draw a page until it is on the screen. */
const DRAWING_TIME = 70;
const MOST_STEPS_BACK = 50;

/**
 * The view on a column of pages: where it stands, how large it shows them, and the ways to move. It works
 * on the scrolled element itself, because a component tree is too slow for every frame of a scroll.
 */
export class ReadingView {
  private state = NOTHING_OPEN;
  private readonly listeners = new Set<() => void>();
  private scroller: HTMLElement | null = null;
  private pages: DocumentPages | null = null;
  private pdf: PDFDocumentProxy | null = null;
  private marks = new Map<number, PageMark[]>();
  private way: Place[] = [];
  private scrollTop = 0;
  private scrollLeft = 0;
  /** Of the view, also while it is hidden. */
  private width = 0;
  private direction: 1 | -1 = 1;
  /** In pixels a millisecond. */
  private speed = 0;
  private scrolledAt = 0;
  private calmTimer: ReturnType<typeof setTimeout> | undefined;
  private wasHidden = false;

  readonly getState = (): ReadingState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Takes the element that scrolls; answers what ends it. */
  readonly attach = (scroller: HTMLElement): (() => void) => {
    this.scroller = scroller;
    const onScroll = (): void => this.onScroll();
    scroller.addEventListener("scroll", onScroll, { passive: true });
    const sizes = new ResizeObserver(() => this.onResize());
    sizes.observe(scroller);
    return () => {
      scroller.removeEventListener("scroll", onScroll);
      sizes.disconnect();
      clearTimeout(this.calmTimer);
      this.scroller = null;
    };
  };

  /** Shows a document in place of the one before, which its owner closes. */
  show(pdf: PDFDocumentProxy, pages: DocumentPages, place: Place | null): void {
    const { scroller } = this;
    if (!scroller) return;
    if (this.pages) this.pages.element.replaceWith(pages.element);
    else scroller.append(pages.element);
    this.pdf = pdf;
    this.pages = pages;
    if (pages.column.zoom !== this.state.zoom) pages.setZoom(this.state.zoom);
    pages.mark(this.marks);
    this.way = this.way.filter((step) => step.page <= pages.entries.length);
    if (place) this.moveTo(place);
    else this.scrollTo(0, 0);
    this.change({ pageCount: pages.entries.length, backTo: this.way.at(-1)?.page ?? null });
  }

  /** Empties the view. */
  clear(): void {
    this.pages?.element.remove();
    this.pages = null;
    this.pdf = null;
    this.way = [];
    this.change({ ...NOTHING_OPEN, zoom: this.state.zoom });
  }

  /** Where the view stands; null when nothing is open. */
  place(): Place | null {
    if (!this.pages) return null;
    return { ...placeAt(this.pages.column, this.scrollTop), aside: this.scrollLeft - this.middle() };
  }

  /** What another document would show at a place: for drawing it before it is shown. */
  readingAt(pages: DocumentPages, place: Place): Reading {
    const top = scrollTopOf(pages.column, place);
    const height = this.scroller?.clientHeight ?? 0;
    const lowest = Math.max(0, pages.column.height - height);
    return this.readingOf(pages, Math.min(top, lowest), height);
  }

  /** Lets pages change their size while what is read stays where it is. */
  keepPlace(change: () => void): void {
    const place = this.place();
    change();
    if (place) this.moveTo(place);
  }

  /** Goes to a page; `offset` counts in page units from its top. Answers false when there is no such page. */
  goToPage(page: number, offset = 0): boolean {
    const { pages } = this;
    const entry = pages?.entries[page - 1];
    if (!pages || !entry) return false;
    const left = leftShowing(pages.column, this.width, page, this.scrollLeft);
    this.scrollTo(left, scrollTopOf(pages.column, { page, frac: offset / entry.height }));
    return true;
  }

  /** Draws a page that is about to be gone to. */
  prepare(page: number): void {
    this.pages?.prepare(page);
  }

  /** Brings a spot to the middle of the view, and sideways only as far as needed. */
  centre(point: PagePoint, width: number): void {
    const { scroller, pages } = this;
    const entry = pages?.entries[point.page - 1];
    if (!scroller || !pages || !entry) return;
    const spot = spotOf(pages.column, this.columnWidth(), point, entry);
    const right = spot.x + width * pages.column.zoom;
    const { scrollLeft, clientWidth, clientHeight } = scroller;
    const isInside = spot.x >= scrollLeft && right <= scrollLeft + clientWidth;
    this.scrollTo(isInside ? scrollLeft : spot.x - clientWidth / 4, spot.y - clientHeight / 2);
  }

  /** What lies in the middle of the view stays there. */
  setZoom(zoom: number): void {
    const { clientWidth = 0, clientHeight = 0 } = this.scroller ?? {};
    this.holdAt({ x: clientWidth / 2, y: clientHeight / 2 })(zoom);
  }

  /**
   * Takes hold of what lies at a spot, counted from the view's top left corner. The answer sets the zoom
   * and brings it back to that spot, wherever the view was moved meanwhile.
   */
  holdAt({ x, y }: Spot): (zoom: number) => void {
    const held = this.pages;
    const point = held && pointAt(held.column, this.columnWidth(), this.scrollLeft + x, this.scrollTop + y);
    return (wanted) => {
      const zoom = zoomNear(wanted);
      const { pages } = this;
      if (Math.abs(zoom - this.state.zoom) >= 0.005) {
        pages?.setZoom(zoom);
        this.change({ zoom });
      }
      const entry = point && pages?.entries[point.page - 1];
      if (!pages || !entry) return;
      const spot = spotOf(pages.column, this.columnWidth(), point, entry);
      this.scrollTo(spot.x - x, spot.y - y);
    };
  }

  /** Follows a link. The place it was followed from is remembered for `goBack`. */
  async follow(destination: Destination): Promise<void> {
    const { pdf } = this;
    if (!pdf) return;
    try {
      const spot = await spotOfDestination(pdf, destination);
      const from = this.place();
      if (!spot || !from || pdf !== this.pdf) return;
      this.way = [...this.way.slice(-MOST_STEPS_BACK), from];
      this.goToPage(spot.page, spot.offset);
      this.change({ backTo: from.page });
    } catch (error) {
      console.error("[PdfViewer] Could not follow a link in the document:", error);
    }
  }

  goBack(): void {
    const place = this.way.pop();
    if (!place) return;
    this.moveTo(place);
    this.change({ backTo: this.way.at(-1)?.page ?? null });
  }

  /** Marks the hits of a search, in the documents shown later too. */
  mark(marks: Map<number, PageMark[]>): void {
    this.marks = marks;
    this.pages?.mark(marks);
  }

  pagesElement(): HTMLElement | null {
    return this.pages?.element ?? null;
  }

  /** The spot of a page under the pointer. */
  pointUnder({
    target,
    clientX,
    clientY,
  }: Pick<MouseEvent, "target" | "clientX" | "clientY">): PagePoint | null {
    const box = target instanceof Element ? target.closest<HTMLElement>(".pdf-page") : null;
    const page = Number(box?.dataset.pageNumber);
    const entry = this.pages?.entries[page - 1];
    if (!box || !entry) return null;
    const { left, top, width } = box.getBoundingClientRect();
    const scale = width / entry.width;
    return { page, x: (clientX - left) / scale, y: (clientY - top) / scale };
  }

  private onScroll(): void {
    const { scroller } = this;
    // An element that is not displayed reports the top, where nobody scrolled to.
    if (!scroller || scroller.clientHeight === 0 || this.wasHidden) return;
    const { scrollTop, scrollLeft } = scroller;
    const now = performance.now();
    const distance = scrollTop - this.scrollTop;
    if (distance !== 0) {
      this.direction = distance > 0 ? 1 : -1;
      this.speed = Math.abs(distance) / Math.max(1, now - this.scrolledAt);
    }
    this.scrolledAt = now;
    this.scrollTop = scrollTop;
    this.scrollLeft = scrollLeft;
    this.look(false);
    clearTimeout(this.calmTimer);
    this.calmTimer = setTimeout(() => this.look(true), CALM_AFTER);
  }

  private onResize(): void {
    const { scroller } = this;
    if (!scroller) return;
    const isHidden = scroller.clientHeight === 0;
    if (!isHidden && this.wasHidden) scroller.scrollTo(this.scrollLeft, this.scrollTop);
    this.wasHidden = isHidden;
    if (!isHidden) this.width = scroller.clientWidth;
    if (isHidden) this.pages?.rest();
    else this.look(true);
  }

  private look(isCalm: boolean): void {
    const { scroller, pages } = this;
    if (!scroller || !pages || scroller.clientHeight === 0) return;
    if (isCalm) this.speed = 0;
    const reading = this.readingOf(pages, this.scrollTop, scroller.clientHeight);
    pages.look(reading, isCalm);
    this.change({ currentPage: reading.current });
  }

  private readingOf({ column }: DocumentPages, top: number, height: number): Reading {
    const { first, last } = pagesBetween(column, top, top + height);
    const current = currentPageOf(column, top, height);
    return {
      first,
      last,
      current,
      direction: this.direction,
      lead: Math.round((this.speed * DRAWING_TIME) / column.heights[current - 1]!),
    };
  }

  private moveTo(place: Place): void {
    if (!this.pages) return;
    const middle = this.middle();
    const left = place.aside === undefined ? this.scrollLeft : middle + place.aside;
    this.scrollTo(Math.min(Math.max(0, left), 2 * middle), scrollTopOf(this.pages.column, place));
  }

  /** The sideways scroll that shows the middle of the column. */
  private middle(): number {
    return (this.columnWidth() - this.width) / 2;
  }

  private scrollTo(left: number, top: number): void {
    const { scroller } = this;
    if (!scroller) return;
    scroller.scrollTo({ left, top, behavior: "instant" });
    if (scroller.clientHeight > 0) [left, top] = [scroller.scrollLeft, scroller.scrollTop];
    this.scrollLeft = left;
    this.scrollTop = top;
    // The scroll event comes a frame later; drawing begins now.
    this.look(true);
  }

  private columnWidth(): number {
    return Math.max(this.pages?.column.width ?? 0, this.width);
  }

  private change(part: Partial<ReadingState>): void {
    const next = { ...this.state, ...part };
    const names = Object.keys(next) as (keyof ReadingState)[];
    if (names.every((name) => next[name] === this.state[name])) return;
    this.state = next;
    for (const listener of [...this.listeners]) listener();
  }
}
