import type { Box } from "../model/bounds";
import type { CanvasStore } from "./canvasState";

export const smallestZoom = 0.4;
export const largestZoom = 3;

/** A zoom as the page takes it: in whole percents and within its limits. */
export function tidyZoom(zoom: number): number {
  return Math.min(largestZoom, Math.max(smallestZoom, Math.round(zoom * 100) / 100));
}

/** The part of the page in view. Positions are page units. */
export interface Viewport {
  /** The page's view gives its scrolling element, and null when it leaves. */
  attach(scroller: HTMLElement | null): void;
  scroller(): HTMLElement | null;
  visibleBox(): Box;
  /** The page point under a pointer; null while there is no page. */
  pagePoint(event: { clientX: number; clientY: number }): { x: number; y: number } | null;
  /** Brings a height of the page to the top of the view on the next frame. */
  scrollTo(y: number, behavior?: ScrollBehavior): void;
  /** `focus` stays where it is on the screen; it counts from the view's corner and defaults to its middle. */
  setZoom(zoom: number, focus?: { x: number; y: number }): void;
}

export function createViewport(store: CanvasStore): Viewport {
  let element: HTMLElement | null = null;
  const zoom = (): number => store.getState().zoom;
  return {
    attach(scroller) {
      element = scroller;
    },
    scroller: () => element,
    visibleBox() {
      const { scrollLeft = 0, scrollTop = 0, clientWidth = 900, clientHeight = 700 } = element ?? {};
      return {
        x: scrollLeft / zoom(),
        y: scrollTop / zoom(),
        width: clientWidth / zoom(),
        height: clientHeight / zoom(),
      };
    },
    pagePoint({ clientX, clientY }) {
      if (!element) return null;
      const box = element.getBoundingClientRect();
      return {
        x: (clientX - box.left + element.scrollLeft) / zoom(),
        y: (clientY - box.top + element.scrollTop) / zoom(),
      };
    },
    scrollTo(y, behavior) {
      requestAnimationFrame(() => element?.scrollTo({ top: Math.max(0, y * zoom()), behavior }));
    },
    setZoom(target, focus) {
      const next = tidyZoom(target);
      const before = zoom();
      if (Math.abs(next - before) < 0.005) return;
      if (!element) return store.setState({ zoom: next });
      const { x, y } = focus ?? { x: element.clientWidth / 2, y: element.clientHeight / 2 };
      const left = ((element.scrollLeft + x) / before) * next - x;
      const top = ((element.scrollTop + y) / before) * next - y;
      // The page is laid out anew before it can be scrolled there.
      store.setState({ zoom: next });
      element.scrollTo({ left, top });
    },
  };
}
