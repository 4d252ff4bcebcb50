import { expect, it } from "vitest";
import type { Point } from "../model/objects";
import { drawLine } from "./drawStroke";

/** What reaches the surface, without the moves to where a part begins. */
function drawn(points: Point[], ...parts: [from: number, to: number][]): string[] {
  const calls: string[] = [];
  const record = (target: object, name: string) => {
    // `lineWidth` is read back as a value; any other name becomes a function that notes its call.
    // Calls without numbers, such as `stroke`, are left out because their count depends on the
    // parts.
    if (name in target) return Reflect.get(target, name);
    return (...places: number[]) => {
      if (places.length > 0 && name !== "moveTo") calls.push([name, ...places.map(Math.round)].join(" "));
    };
  };
  const context = new Proxy({ lineWidth: 2 }, { get: record as never }) as CanvasRenderingContext2D;
  for (const [from, to] of parts) drawLine(context, points, from, to, { x: 0, y: 0 }, { scale: 1 });
  return calls;
}

it("looks the same in one piece as in the parts in which it was written", () => {
  // Neighbours lie 20 to 36 units apart, so all 14 parts are curves.
  const quick = Array.from({ length: 15 }, (_, at): Point => [at * 20, 60 * Math.sin(at / 2)]);
  const whole = drawn(quick, [0, 14]);
  expect(whole.filter((call) => call.startsWith("bezierCurveTo"))).toHaveLength(14);
  expect(drawn(quick, [0, 5], [5, 6], [6, 14])).toEqual(whole);
});

it("keeps the corners that the hand made", () => {
  const angle: Point[] = [
    [0, 0],
    [30, 60],
    [60, 0],
  ];
  // The turn's dot product is 900 - 3600, below zero, so the handles stay straight: a third of
  // (30, 60) is (10, 20).
  expect(drawn(angle, [0, 2])).toEqual(["bezierCurveTo 10 20 20 40 30 60", "bezierCurveTo 40 40 50 20 60 0"]);
});
