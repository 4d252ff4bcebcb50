/*
 * Swaps a loaded page for a bare canvas, draws the stored strokes on it and then lets the pointer
 * add more. All of this runs inside the page in one evaluate call, so the clock covers the parse
 * and the drawing but not the trip there. The pointer listeners outlive that call and go on using
 * the same context and stroke list.
 */
import type { Page } from "@playwright/test";

interface Stroke {
  y: number;
  content: { points: [number, number][] };
}

/**
 * The least that a page can do with ink: one canvas, each stroke one line, and what the pointer adds is
 * drawn at once. Answers how long it took from the notebook's text to its picture.
 */
export async function openBareSurface(page: Page, address: string, notebook: string): Promise<number> {
  await page.goto(address);
  await page.setContent('<body style="margin:0;overflow:hidden;touch-action:none"><canvas></canvas></body>');
  return page.evaluate(async (text) => {
    const start = performance.now();
    const { objects } = JSON.parse(text) as { objects: Stroke[] };
    const canvas = document.querySelector("canvas") as HTMLCanvasElement;
    canvas.width = innerWidth;
    canvas.height = innerHeight;
    const context = canvas.getContext("2d") as CanvasRenderingContext2D;
    context.lineWidth = 2;
    context.lineCap = context.lineJoin = "round";
    for (const { y, content } of objects) {
      context.beginPath();
      // The first lineTo of an empty path acts as a moveTo, so the first point needs no case of
      // its own. The remainder folds a long notebook into one window: at a height of 800, a stroke
      // with y 2030 starts from 430.
      for (const point of content.points) context.lineTo(point[0], point[1] + (y % innerHeight));
      context.stroke();
    }
    let written: Stroke | null = null;
    canvas.addEventListener("pointerdown", (event) => {
      written = { y: 0, content: { points: [[event.clientX, event.clientY]] } };
    });
    canvas.addEventListener("pointermove", (event) => {
      if (!written) return;
      const { points } = written.content;
      context.beginPath();
      // Starting again from the last kept point means that a move strokes only its new piece, not
      // the whole line.
      context.moveTo(...(points.at(-1) as [number, number]));
      for (const sample of event.getCoalescedEvents()) {
        points.push([sample.clientX, sample.clientY]);
        context.lineTo(sample.clientX, sample.clientY);
      }
      context.stroke();
    });
    canvas.addEventListener("pointerup", () => {
      if (written) objects.push(written);
      written = null;
    });
    Object.assign(globalThis, { kept: objects });
    // A timeout that is set in a frame callback runs after that callback, which gives the frame
    // its turn before the clock is read.
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    return performance.now() - start;
  }, notebook);
}
