/*
 * Checks the column width and the two ways blocks make room: reflowing a column of flow blocks,
 * and pushing down what a grown block would cover. Results are compared as tops by id, and `toBe`
 * checks that a list needing no move comes back as the same array.
 */
import { expect, it } from "vitest";
import { flowColumnWidth, pushDownAfterGrowth, reflowFlowBlocks } from "./flow";
import type { CanvasObject } from "./objects";
import { block, stroke } from "./testObjects";

const cellOf = (object: CanvasObject) => object.cellId ?? "first";
const flowing = (id: string, y: number, more: Partial<CanvasObject> = {}) =>
  block(id, { x: 80, y, width: 600, flow: true, ...more });
const tops = (objects: CanvasObject[]) => Object.fromEntries(objects.map(({ id, y }) => [id, y]));

it.each([
  [700, 600],
  [1000, 840],
])("makes the column of a view %i wide %i wide", (view, column) => {
  expect(flowColumnWidth(view)).toBe(column);
});

// `a` grew from 100 to 110, so what begins at or below its old bottom, y 100, moves by 10 within
// the same section, whether it flows or not.
it("moves what follows by as much as a block has grown", () => {
  const objects = [
    flowing("a", 0, { height: 110 }),
    flowing("b", 124),
    block("beside", { y: 130 }),
    block("elsewhere", { y: 130, cellId: "other" }),
  ];
  const result = reflowFlowBlocks(objects, { cellOf, previousHeights: new Map([["a", 100]]) });
  expect(tops(result)).toEqual({ a: 0, b: 134, beside: 140, elsewhere: 130 });
});

it("closes a gap that only replaced ink has left", () => {
  const ink = stroke("ink", [[100, 0]], { y: 110, height: 4, hidden: true }) as unknown as CanvasObject;
  const objects = [flowing("a", 0), ink, flowing("b", 300)];
  expect(tops(reflowFlowBlocks(objects, { cellOf })).b).toBe(124);
  // Once the ink is visible it holds the gap open, so `b` stays at 300.
  const seen = objects.map((object) => ({ ...object, hidden: false }));
  expect(reflowFlowBlocks(seen, { cellOf })).toBe(seen);
});

it("widens the column but for blocks that have their own width", () => {
  const objects = [flowing("a", 0), flowing("b", 124, { pinnedWidth: true })];
  const result = reflowFlowBlocks(objects, { cellOf, columnWidth: 840 });
  expect(result.map(({ width }) => width)).toEqual([840, 600]);
});

it("pushes down what a grown block would cover, and all below it", () => {
  const objects = [
    block("grown", { height: 200 }),
    block("beside", { x: 900, y: 150 }),
    block("under", { y: 190 }),
    block("lower", { y: 500 }),
  ];
  // The grown block needs room down to 200 + 16 = 216. `under` at 190 is the first in its way, so
  // everything from 190 on moves by 26; `beside` begins above that line.
  const result = pushDownAfterGrowth(objects, "grown", cellOf);
  expect(tops(result)).toEqual({ grown: 0, beside: 150, under: 216, lower: 526 });
  expect(pushDownAfterGrowth(result, "grown", cellOf)).toBe(result);
});
