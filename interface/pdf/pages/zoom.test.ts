/*
 * Checks that zooms are clamped and rounded to hundredths, and that wheel units agree.
 */
import { expect, it } from "vitest";
import { wheelFactor, zoomNear } from "./zoom";

it.each([
  [3.9 + 0.25, 4],
  [0.6 - 0.25, 0.5],
  [1.2549, 1.25],
  [1.255_1, 1.26],
])("%d becomes the zoom %d", (wanted, expected) => {
  expect(zoomNear(wanted)).toBe(expected);
});

it("counts the wheel in pixels, lines and pages, and never jumps", () => {
  const pixels = (deltaY: number): number => wheelFactor({ deltaY, deltaMode: 0 });
  // Ten lines of 16 make 160 pixels; a page makes 400, which is cut to 200.
  expect(wheelFactor({ deltaY: 10, deltaMode: 1 })).toBe(pixels(160));
  expect(wheelFactor({ deltaY: 1, deltaMode: 2 })).toBe(pixels(200));
  expect(pixels(5000)).toBe(pixels(200));
  expect(pixels(100) * pixels(-100)).toBeCloseTo(1);
});
