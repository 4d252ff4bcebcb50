/*
 * Moves a pen by the browser's debugging protocol and measures inside the page how late its
 * samples are shown. Counters are set up in the page first, then the strokes are sent, and at the
 * end the counters are read and reduced to four figures. In between, listeners gather the time
 * stamps of events, each frame with something waiting posts a message, and the receiver of that
 * message turns the stamps into delays.
 */
import type { Page } from "@playwright/test";
import { median } from "./figures";

export interface Written {
  /** From a sample to the end of the frame that shows it, in ms. */
  trail: number;
  worstTrail: number;
  /** The longest time between two frames, in ms. */
  longestFrame: number;
  /**
   * Counts merged samples one by one, so it can be higher than the number of pointer events.
   */
  samples: number;
}

/** Writes strokes with a pen as fast as one delivers samples, and watches when they are shown. */
export async function write(
  page: Page,
  area: { x: number; y: number; width: number; height: number },
  strokes: number,
): Promise<Written> {
  await page.evaluate(() => {
    const seen = { trails: [] as number[], frames: [] as number[], samples: 0, on: true };
    Object.assign(globalThis, { seen });
    let waiting: number[] = [];
    const channel = new MessageChannel();
    // A message posted from a frame callback arrives as a task of its own, after the callbacks of
    // that frame, so the delay includes their work.
    channel.port1.onmessage = () => {
      const now = performance.now();
      seen.trails.push(...waiting.map((time) => now - time));
      waiting = [];
    };
    const count = (event: PointerEvent): void => {
      // Without a pressed button the pen only hovers, and nothing is written.
      if (event.buttons === 0) return;
      seen.samples += event.type === "pointerdown" ? 1 : event.getCoalescedEvents().length;
      waiting.push(event.timeStamp);
    };
    // Capturing on the window puts the count ahead of handlers further down, even of those that
    // stop the event.
    addEventListener("pointerdown", count, true);
    addEventListener("pointermove", count, true);
    let last = performance.now();
    const frame = (now: number): void => {
      seen.frames.push(now - last);
      last = now;
      if (waiting.length > 0) channel.port2.postMessage(null);
      if (seen.on) requestAnimationFrame(frame);
    };
    requestAnimationFrame(frame);
  });
  const pen = await page.context().newCDPSession(page);
  const send = (type: "mousePressed" | "mouseMoved" | "mouseReleased", x: number, y: number, at: number) =>
    pen.send("Input.dispatchMouseEvent", {
      type,
      x,
      y,
      button: "left",
      buttons: type === "mouseReleased" ? 0 : 1,
      clickCount: 1,
      pointerType: "pen",
      force: 0.5 + 0.3 * Math.sin(at / 9),
    });
  for (let stroke = 0; stroke < strokes; stroke += 1) {
    // Each stroke starts 37 lower and wraps: in an area 600 high, stroke 13 gives 481 % 480 = 1,
    // so 41 below the top.
    const top = area.y + 40 + ((stroke * 37) % (area.height - 120));
    const at = (step: number): [number, number] => [
      area.x + 60 + step * 2.5,
      top + 24 * Math.sin(step / 8 + stroke),
    ];
    await send("mousePressed", ...at(0), 0);
    for (let step = 1; step < 240; step += 2) {
      // Two samples a call, as a pen of 240 Hz delivers them.
      await Promise.all([
        send("mouseMoved", ...at(step), step),
        send("mouseMoved", ...at(step + 1), step + 1),
        new Promise((resolve) => setTimeout(resolve, 8)),
      ]);
    }
    // Step 241 lies 662.5 from the left edge, so the area must be wider than that for the whole
    // stroke to fall inside.
    await send("mouseReleased", ...at(241), 0);
  }
  await pen.detach();
  const seen = await page.evaluate(() => {
    const { seen } = globalThis as unknown as {
      seen: { trails: number[]; frames: number[]; samples: number; on: boolean };
    };
    seen.on = false;
    return seen;
  });
  // The first frame is left out because its time runs from the setup, not from another frame. With
  // no strokes the trail is NaN and the worst trail -Infinity.
  return {
    trail: median(seen.trails),
    worstTrail: Math.max(...seen.trails),
    longestFrame: Math.max(...seen.frames.slice(1)),
    samples: seen.samples,
  };
}
