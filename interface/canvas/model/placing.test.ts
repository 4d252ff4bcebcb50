/*
 * Checks the placing, lasso, eraser, moving and colour helpers on small shapes whose answers can
 * be worked out by hand. A stroke's points count from its own y, so the same points are tried at
 * several heights.
 */
import { describe, expect, it } from "vitest";
import { hsvToHex, withFavourite } from "./colours";
import { findFreeSpot } from "./freeSpot";
import { catchesBlock, catchesStroke, isInside, isWithinReach, moveObject } from "./lasso";
import type { Point } from "./objects";
import { block, stroke } from "./testObjects";

describe("a place for a new block", () => {
  const view = { x: 0, y: 0, width: 900, height: 700 };
  it.each([
    ["on an empty page", [], { x: 24, y: 24, isBelow: false }],
    [
      "beside another",
      [block("a", { x: 0, y: 0, width: 400, height: 700 })],
      { x: 432, y: 24, isBelow: false },
    ],
    ["below a full page", [block("a", { x: 0, width: 900, height: 650 })], { x: 290, y: 682, isBelow: true }],
  ])("%s", (_name, objects, spot) => {
    // A gap of 32 is expected after a block: 400 + 32 = 432 beside it, 650 + 32 = 682 below it.
    // The last spot is centred, (900 - 320) / 2 = 290.
    expect(findFreeSpot(objects, view, 320, 90)).toEqual(spot);
  });
});

describe("a lasso", () => {
  const path: Point[] = [
    [100, 100],
    [200, 100],
    [200, 200],
    [100, 200],
  ];

  it("catches a stroke by one point", () => {
    const crossing = stroke(
      "a",
      [
        [150, 0],
        [900, 0],
      ],
      { y: 150 },
    );
    expect(catchesStroke(path, crossing)).toBe(true);
    expect(catchesStroke(path, { ...crossing, y: 300 })).toBe(false);
  });

  it.each([
    ["around its middle", { x: 90, y: 110, width: 120, height: 60 }, true],
    ["drawn within it", { x: 0, y: 0, width: 900, height: 900 }, true],
    ["beside it", { x: 210, y: 100, width: 50, height: 50 }, false],
  ])("catches a block when it is %s", (_name, box, caught) => {
    // The first box has its corners outside the path but its middle, (150, 140), inside. The
    // second has its middle outside and encloses the whole path.
    expect(catchesBlock(path, block("b", box))).toBe(caught);
  });

  it("leaves out what lies in a bay", () => {
    // The extra corner cuts a notch from the right edge to x 110, so (190, 150) is in the square
    // but outside the path.
    const bay: Point[] = [...path.slice(0, 2), [110, 150], ...path.slice(2)];
    expect(isInside(bay, 190, 150)).toBe(false);
    expect(isInside(bay, 150, 110)).toBe(true);
  });
});

it("erases a long stroke by any part of its line", () => {
  const long = stroke("a", [
    [0, 0],
    [500, 0],
  ]);
  expect(isWithinReach(long, 510, 10, 24)).toBe(true);
  // This is 250 from either end, so measuring to the stored points alone would miss it.
  expect(isWithinReach(long, 250, 10, 24)).toBe(true);
  expect(isWithinReach(long, 250, 25, 24)).toBe(false);
  // 20 off on both axes is about 28.3 from the end, beyond the reach of 24.
  expect(isWithinReach(long, 520, 20, 24)).toBe(false);
  expect(isWithinReach(stroke("dot", [[9, 9]]), 9, 30, 24)).toBe(true);
});

it("moves a stroke sideways by its points", () => {
  const moved = moveObject(stroke("a", [[10, 0]]), 32, 5);
  // A stroke's x stays 0: the 32 goes into its points and its width, while the 5 goes into y.
  expect(moved).toMatchObject({ x: 0, y: 5, width: 42, content: { points: [[42, 0]] } });
});

it.each([
  [0, 100, 100, "#ff0000"],
  [360, 100, 100, "#ff0000"],
  [120, 50, 50, "#408040"],
])("turns hue %i, saturation %i, value %i into %s", (hue, saturation, value, colour) => {
  expect(hsvToHex(hue, saturation, value)).toBe(colour);
});

it("keeps twelve favourite colours, the newest first", () => {
  const twelve = Array.from({ length: 12 }, (_, index) => `#${index}`);
  expect(withFavourite(twelve, "#new")).toEqual(["#new", ...twelve.slice(0, 11)]);
  // A colour that is already kept gives back the same array, so its place does not change either.
  expect(withFavourite(twelve, "#3")).toBe(twelve);
});
