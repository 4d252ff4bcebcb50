import type { Gesture } from "./gesture";

const SLOWEST = 0.02;
const LEAST_PUSH = 0.05;
/** A finger that rested this long before it was lifted does not push. */
const REST = 80;

/** Moves the page under a finger while a drawing tool is chosen, and lets it glide after a push. */
export function startPanning(scroller: HTMLElement, press: PointerEvent): Gesture & { stop(): void } {
  const { scrollLeft, scrollTop } = scroller;
  let last = { y: press.clientY, time: press.timeStamp };
  let speed = 0;
  let frame = 0;

  const stop = (): void => cancelAnimationFrame(frame);
  const glide = (): void => {
    let before = performance.now();
    const step = (now: number): void => {
      const time = Math.min(32, now - before);
      before = now;
      scroller.scrollTop += speed * time;
      speed *= 0.995 ** time;
      if (Math.abs(speed) > SLOWEST) frame = requestAnimationFrame(step);
    };
    frame = requestAnimationFrame(step);
  };
  return {
    move(event) {
      scroller.scrollLeft = scrollLeft + press.clientX - event.clientX;
      scroller.scrollTop = scrollTop + press.clientY - event.clientY;
      const time = event.timeStamp - last.time;
      if (time <= 0) return;
      speed = 0.7 * speed + (0.3 * (last.y - event.clientY)) / time;
      last = { y: event.clientY, time: event.timeStamp };
    },
    end() {
      if (Math.abs(speed) > LEAST_PUSH && performance.now() - last.time < REST) glide();
    },
    stop,
  };
}
