/*
 * Checks how strokes are stored, split by pressure, rounded, completed and looked up. Several
 * cases compare with `toBe`, because handing back the same object or list is how these functions
 * tell that nothing changed.
 */
import { describe, expect, it } from "vitest";
import { completeObjects } from "./completing";
import { normalizeNewStroke, type CanvasObject, type Point } from "./objects";
import { splitPressureRuns } from "./pressure";
import { roundStrokePoints } from "./rounding";
import { StrokeIndex } from "./strokeIndex";
import { block, stroke } from "./testObjects";

it("stores a new stroke from its own top", () => {
  const points: Point[] = [
    [100, 250],
    [180, 300],
  ];
  expect(normalizeNewStroke({ points })).toEqual({
    top: 250,
    width: 180,
    height: 50,
    content: {
      points: [
        [100, 0],
        [180, 50],
      ],
    },
  });
  // With no usable point there is nothing to store.
  expect(normalizeNewStroke({ points: [[Number.NaN, 3]] })).toBeNull();
});

describe("the width of a stroke", () => {
  it.each([
    ["half pressure", [0.5, 0.5, 0.5], [[0, 2, 10]]],
    ["full pressure", [1, 1, 1], [[0, 2, 14]]],
    ["none", [0, 0, 0], [[0, 2, 6]]],
    ["fewer pressures than points", [1, 1], [[0, 2, 10]]],
  ])("with %s", (_name, pressures, runs) => {
    const split = splitPressureRuns(3, pressures, 10);
    // At width 10 the factors 1, 1.4 and 0.6 give 10, 14 and 6. Two pressures for three points are
    // ignored, hence 10 and not 14.
    expect(split.map(({ from, to, width }) => [from, to, width])).toEqual(runs);
  });

  it("changes at a point that both parts share", () => {
    // Smoothing moves a fifth of the way to 1 at each point, so the width climbs in steps, 6, 8,
    // 10, 12, 14, instead of jumping once.
    const runs = splitPressureRuns(12, [0, ...Array.from({ length: 11 }, () => 1)], 10);
    expect(runs.length).toBeGreaterThan(2);
    // `slice(1)` shifts the entries by one, so `runs[index]` is the run before `run`.
    for (const [index, run] of runs.slice(1).entries()) expect(run.from).toBe(runs[index]?.to);
    expect(runs.at(-1)?.to).toBe(11);
  });
});

it("rounds only strokes that need it", () => {
  const round = stroke("a", [[1.25, 2]]);
  // The content given last replaces the helper's own, so the points have to be repeated beside the
  // pressures.
  const long = stroke("b", [[1.23456, 2]], { content: { points: [[1.23456, 2]], pressures: [0.12345] } });
  const objects = [round, long, block("c")];
  const result = roundStrokePoints(objects);
  expect(result[0]).toBe(round);
  expect(result[1]?.content).toEqual({ points: [[1.23, 2]], pressures: [0.123] });
  expect(roundStrokePoints(result)).toBe(result);
});

it("completes what a file lacks, and nothing else", () => {
  const whole = block("a");
  const bare = { id: "b", type: "table", x: 7, content: null } as unknown as CanvasObject;
  const [first, second] = completeObjects([whole, bare]);
  expect(first).toBe(whole);
  expect(second).toMatchObject({ id: "b", x: 7, y: 0, width: 460, height: 220, content: {} });
  const list = [whole];
  expect(completeObjects(list)).toBe(list);
});

describe("looking for strokes", () => {
  const at = (id: string, x: number, y: number) =>
    stroke(
      id,
      [
        [x, 0],
        [x + 20, 10],
      ],
      { y },
    );

  it("finds those near a place, in the order in which they were written", () => {
    const index = new StrokeIndex();
    // The searched box spans four cells and "far" fills a fifth, so `near` goes through the cells
    // and not through all entries. "first" lies in all four cells and must still be found once.
    for (const one of [at("far", 5000, 9000), at("first", 250, 250), at("second", 260, 255)]) index.add(one);
    const found = () => index.near({ x: 240, y: 240, width: 50, height: 50 }).map(({ id }) => id);
    expect(found()).toEqual(["first", "second"]);
    index.remove("first");
    expect(found()).toEqual(["second"]);
    // The index remembers the order of a removed stroke. With a fresh number "first" would come
    // after "second".
    index.add(at("first", 250, 250));
    expect(found()).toEqual(["first", "second"]);
  });

  it("keeps up with a stroke that is larger than any page", () => {
    const index = new StrokeIndex();
    index.add(
      stroke("huge", [
        [0, 0],
        [1e9, 1e9],
      ]),
    );
    // At 256 units a cell, the stroke would need millions of cells each way. It is kept apart
    // instead, and its box still reaches this place.
    expect(index.near({ x: 300, y: 300, width: 10, height: 10 })).toHaveLength(1);
  });
});
