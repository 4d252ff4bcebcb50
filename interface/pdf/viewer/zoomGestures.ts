import type { Spot } from "../pages/column";
import { wheelFactor, withinRange } from "../pages/zoom";

/** A wheel that stood still for so long has ended its zoom. */
const WHEEL_PAUSE = 160;

interface ZoomTarget {
  zoom(): number;
  /** The column of pages, which is only stretched while a gesture goes on. */
  pages(): HTMLElement | null;
  /** Takes hold of what lies at a spot of the view; the answer sets the zoom and brings it back there. */
  holdAt(at: Spot): (zoom: number) => void;
}

interface Gesture {
  kind: "wheel" | "pinch";
  start: number;
  factor: number;
  pages: HTMLElement;
  commit(zoom: number): void;
  /** Between the two fingers at the start. */
  distance: number;
}

/** Zooms with Ctrl and the wheel, and with two fingers. Answers what takes the gestures away. */
export function installZoomGestures(scroller: HTMLElement, target: ZoomTarget): () => void {
  let gesture: Gesture | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function begin(kind: Gesture["kind"], client: Spot, distance = 0): void {
    const pages = target.pages();
    if (!pages) return;
    const view = scroller.getBoundingClientRect();
    const at = { x: client.x - view.left, y: client.y - view.top };
    pages.style.transformOrigin = `${scroller.scrollLeft + at.x - pages.offsetLeft}px ${scroller.scrollTop + at.y}px`;
    pages.style.willChange = "transform";
    gesture = { kind, start: target.zoom(), factor: 1, pages, commit: target.holdAt(at), distance };
  }

  function preview(factor: number): void {
    if (!gesture) return;
    gesture.factor = withinRange(gesture.start * factor) / gesture.start;
    gesture.pages.style.transform = `scale(${gesture.factor})`;
  }

  function end(): Gesture | null {
    const ended = gesture;
    clearTimeout(timer);
    gesture = null;
    for (const name of ["transform", "transform-origin", "will-change"])
      ended?.pages.style.removeProperty(name);
    return ended;
  }

  function commit(): void {
    const ended = end();
    ended?.commit(ended.start * ended.factor);
  }

  function onWheel(event: WheelEvent): void {
    if (!event.ctrlKey) {
      if (gesture?.kind === "wheel") commit();
      return;
    }
    event.preventDefault();
    if (gesture?.kind === "pinch") return;
    if (!gesture) begin("wheel", { x: event.clientX, y: event.clientY });
    preview((gesture?.factor ?? 1) * wheelFactor(event));
    clearTimeout(timer);
    timer = setTimeout(commit, WHEEL_PAUSE);
  }

  function onTouchStart(event: TouchEvent): void {
    if (event.touches.length !== 2) return;
    commit();
    const { middle, distance } = betweenTouches(event);
    begin("pinch", middle, distance);
  }

  function onTouchMove(event: TouchEvent): void {
    if (gesture?.kind !== "pinch" || event.touches.length !== 2 || gesture.distance === 0) return;
    event.preventDefault();
    preview(betweenTouches(event).distance / gesture.distance);
  }

  function onTouchEnd(): void {
    if (gesture?.kind === "pinch") commit();
  }

  const stop = new AbortController();
  const { signal } = stop;
  scroller.addEventListener("wheel", onWheel, { passive: false, signal });
  scroller.addEventListener("touchstart", onTouchStart, { passive: true, signal });
  scroller.addEventListener("touchmove", onTouchMove, { passive: false, signal });
  scroller.addEventListener("touchend", onTouchEnd, { signal });
  scroller.addEventListener("touchcancel", onTouchEnd, { signal });
  return () => {
    stop.abort();
    end();
  };
}

function betweenTouches({ touches }: TouchEvent): { middle: Spot; distance: number } {
  const [a, b] = [touches[0]!, touches[1]!];
  return {
    middle: { x: (a.clientX + b.clientX) / 2, y: (a.clientY + b.clientY) / 2 },
    distance: Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY),
  };
}
