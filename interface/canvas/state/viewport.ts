import { flushSync } from "react-dom";
import type { Box } from "../model/bounds";
import type { CanvasStore } from "./canvasState";

export const smallestZoom = 0.4;
export const largestZoom = 3;

/** A zoom as the page takes it: in whole percents and within its limits. */
export function tidyZoom(zoom: number): number {
  return Math.min(largestZoom, Math.max(smallestZoom, Math.round(zoom * 100) / 100));
}

export interface Place {
  x: number;
  y: number;
}

type Pointer = { clientX: number; clientY: number };

/**
 * The part of the page in view. Positions are page units unless they are said to be of the view, which
 * count in pixels from the view's corner.
 */
export interface Viewport {
  /** The page's view gives its scrolling element, whose first child is the page. */
  attach(scroller: HTMLElement | null): void;
  scroller(): HTMLElement | null;
  visibleBox(): Box;
  /** Null while there is no page. */
  pagePoint(event: Pointer): Place | null;
  /** As `pagePoint`, with the page where it is now. */
  pointMapper(): ((event: Pointer) => Place) | null;
  /** The frame of a block that is in view. */
  frameOf(id: string): HTMLElement | null;
  /** Brings a height of the page to the top of the view on the next frame. */
  scrollTo(y: number, behavior?: ScrollBehavior): void;
  /** `focus`, a place in the view, keeps what it shows. It defaults to the middle. */
  setZoom(zoom: number, focus?: Place): void;
  /**
   * Stretches the page as it is until `settle` draws it at that zoom. What the first `focus` showed
   * follows the later ones.
   */
  stretch(zoom: number, focus: Place): void;
  settle(): void;
  /** Changes the page, and scrolls by as much as `top` moved, so that it stays in view where it was. */
  keepInPlace(top: () => number, change: () => void): void;
}

export function createViewport(store: CanvasStore): Viewport {
  let scroller: HTMLElement | null = null;
  let stretched: { zoom: number; point: Place; focus: Place } | null = null;
  const page = (): HTMLElement | null => scroller?.firstElementChild as HTMLElement | null;
  const zoomNow = (): number => stretched?.zoom ?? store.getState().zoom;
  const placeUnder = (focus: Place): Place => ({
    x: ((scroller?.scrollLeft ?? 0) + focus.x) / zoomNow(),
    y: ((scroller?.scrollTop ?? 0) + focus.y) / zoomNow(),
  });
  const bringTo = (point: Place, focus: Place): void => {
    scroller?.scrollTo({ left: point.x * zoomNow() - focus.x, top: point.y * zoomNow() - focus.y });
  };

  const viewport: Viewport = {
    attach(element) {
      scroller = element;
    },
    scroller: () => scroller,
    visibleBox() {
      const { scrollLeft = 0, scrollTop = 0, clientWidth = 900, clientHeight = 700 } = scroller ?? {};
      const zoom = zoomNow();
      return {
        x: scrollLeft / zoom,
        y: scrollTop / zoom,
        width: clientWidth / zoom,
        height: clientHeight / zoom,
      };
    },
    pagePoint: (event) => viewport.pointMapper()?.(event) ?? null,
    pointMapper() {
      const box = page()?.getBoundingClientRect();
      const zoom = zoomNow();
      if (!box) return null;
      return ({ clientX, clientY }) => ({ x: (clientX - box.left) / zoom, y: (clientY - box.top) / zoom });
    },
    frameOf: (id) => page()?.querySelector(`[data-canvas-object="${CSS.escape(id)}"]`) ?? null,
    scrollTo(y, behavior) {
      requestAnimationFrame(() => scroller?.scrollTo({ top: Math.max(0, y * zoomNow()), behavior }));
    },
    setZoom(target, focus) {
      const zoom = tidyZoom(target);
      if (Math.abs(zoom - zoomNow()) < 0.005) return;
      const at = focus ?? { x: (scroller?.clientWidth ?? 0) / 2, y: (scroller?.clientHeight ?? 0) / 2 };
      const point = placeUnder(at);
      // The page needs its new size before it can be scrolled there.
      flushSync(() => store.setState({ zoom }));
      bringTo(point, at);
    },
    stretch(target, focus) {
      const element = page();
      if (!element) return;
      const point = stretched?.point ?? placeUnder(focus);
      stretched = { zoom: tidyZoom(target), point, focus };
      element.style.transform = `scale(${stretched.zoom / store.getState().zoom})`;
      bringTo(point, focus);
    },
    settle() {
      const element = page();
      if (!stretched || !element) return;
      const { zoom, focus, point } = stretched;
      flushSync(() => store.setState({ zoom }));
      element.style.transform = "";
      stretched = null;
      bringTo(point, focus);
    },
    keepInPlace(top, change) {
      const before = top();
      flushSync(change);
      const moved = (top() - before) * zoomNow();
      if (scroller && moved !== 0) scroller.scrollTop += moved;
    },
  };
  return viewport;
}
