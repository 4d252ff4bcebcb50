/*
 * Checks on a small two-column layout that a point beside the text finds the line a reader would
 * mean, even when another box is closer.
 */
import { expect, it } from "vitest";
import { nearestBox } from "./nearestBox";

/**
 * Rows start 14 apart and are 11 high, which leaves gaps of 3. A y of 34 is therefore in row 2,
 * which spans 28 to 39.
 */
const text = (name: string, left: number, right: number, row: number) => ({
  name,
  left,
  right,
  top: row * 14,
  bottom: row * 14 + 11,
});

/** Two columns, 20 apart. The left one's paragraph ends with a short line. */
const PAPER = [
  text("left 1", 0, 120, 0),
  text("left 1, its end", 124, 240, 0),
  text("left 2", 0, 240, 1),
  text("left 3, short", 0, 60, 2),
  text("right 1", 260, 500, 0),
  text("right 2", 260, 500, 1),
  text("right 3", 260, 500, 2),
];

it.each([
  ["past a short line, nearer to the next column", 230, 34, "left 3, short"],
  ["past a short line, just outside its column", 243, 34, "left 3, short"],
  ["past a short line, under the line above", 100, 34, "left 3, short"],
  ["below the last line", 30, 60, "left 3, short"],
  ["between the columns, near the right one", 255, 20, "right 2"],
  ["between the columns, near the left one", 243, 6, "left 1, its end"],
  ["in the left margin", -30, 6, "left 1"],
  ["in the right margin", 560, 20, "right 2"],
])("takes the text that is meant %s", (_where, x, y, name) => {
  expect(nearestBox(PAPER, x, y)?.name).toBe(name);
});
