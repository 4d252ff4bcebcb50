import { largestZoom, smallestZoom, tidyZoom, type Place } from "../state/viewport";
import type { Surface } from "./gesture";

/** The least that one notch of a mouse wheel turns. */
const NOTCH = 50;

interface Pinch {
  distance: number;
  zoom: number;
}

/**
 * Two fingers, which move the page and zoom it, and the wheel with Ctrl. While fingers are down the page
 * is only stretched; it is drawn at the new zoom when they are lifted.
 */
export function installZooming(
  scroller: HTMLElement,
  { canvas }: Surface,
  dropGesture: () => void,
): () => void {
  let pinch: Pinch | null = null;
  /** The zoom that the wheel asks for, before it is rounded: touchpads turn it in small steps. */
  let wanted = 1;

  const middleOf = (a: Touch, b: Touch): Place => {
    const box = scroller.getBoundingClientRect();
    return { x: (a.clientX + b.clientX) / 2 - box.left, y: (a.clientY + b.clientY) / 2 - box.top };
  };
  const onStart = (event: TouchEvent): void => {
    const [a, b] = event.touches;
    if (event.touches.length !== 2 || !a || !b) return;
    dropGesture();
    pinch = { distance: distanceOf(a, b), zoom: canvas.store.getState().zoom };
    canvas.viewport.stretch(pinch.zoom, middleOf(a, b));
  };
  const onMove = (event: TouchEvent): void => {
    const [a, b] = event.touches;
    if (!pinch || event.touches.length !== 2 || !a || !b || pinch.distance === 0) return;
    event.preventDefault();
    canvas.viewport.stretch((pinch.zoom * distanceOf(a, b)) / pinch.distance, middleOf(a, b));
  };
  const onEnd = (event: TouchEvent): void => {
    if (!pinch || event.touches.length >= 2) return;
    canvas.viewport.settle();
    pinch = null;
  };
  const onWheel = (event: WheelEvent): void => {
    if (!event.ctrlKey) return;
    event.preventDefault();
    const box = scroller.getBoundingClientRect();
    const { zoom } = canvas.store.getState();
    if (tidyZoom(wanted) !== zoom) wanted = zoom;
    const turned = wanted * 1.1 ** Math.max(-1, Math.min(1, -event.deltaY / NOTCH));
    wanted = Math.min(largestZoom, Math.max(smallestZoom, turned));
    canvas.viewport.setZoom(wanted, {
      x: event.clientX - box.left,
      y: event.clientY - box.top,
    });
  };

  scroller.addEventListener("touchstart", onStart, { passive: false });
  scroller.addEventListener("touchmove", onMove, { passive: false });
  scroller.addEventListener("touchend", onEnd);
  scroller.addEventListener("touchcancel", onEnd);
  scroller.addEventListener("wheel", onWheel, { passive: false });
  return () => {
    scroller.removeEventListener("touchstart", onStart);
    scroller.removeEventListener("touchmove", onMove);
    scroller.removeEventListener("touchend", onEnd);
    scroller.removeEventListener("touchcancel", onEnd);
    scroller.removeEventListener("wheel", onWheel);
  };
}

function distanceOf(a: Touch, b: Touch): number {
  return Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);
}
