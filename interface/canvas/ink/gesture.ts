import type { Canvas } from "../state/canvas";
import type { InkLayers } from "./InkLayers";

/** What one pointer does from its press to its release. */
export interface Gesture {
  move(event: PointerEvent): void;
  end(): void;
  /** Ends it without a trace, because two fingers took over. */
  drop?(): void;
}

/** What gestures work on. */
export interface Surface {
  canvas: Canvas;
  ink: InkLayers;
}

/** Every sample that the pointer delivered since the last event. */
export function samplesOf(event: PointerEvent): PointerEvent[] {
  const samples = event.getCoalescedEvents?.() ?? [];
  return samples.length > 1 ? samples : [event];
}

/** Runs the latest of several calls once in the next frame. */
export function oncePerFrame<Values extends unknown[]>(
  work: (...values: Values) => void,
): { (...values: Values): void; cancel(): void } {
  let frame = 0;
  let latest: Values;
  const call = (...values: Values): void => {
    latest = values;
    frame ||= requestAnimationFrame(() => {
      frame = 0;
      work(...latest);
    });
  };
  call.cancel = () => {
    cancelAnimationFrame(frame);
    frame = 0;
  };
  return call;
}
