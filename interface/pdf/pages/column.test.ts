/*
 * Checks the column's arithmetic on plain numbers, with no DOM. Sizes become a column first, and
 * the other functions are then asked about it, with conversions there and back compared to six
 * digits.
 */
import { describe, expect, it } from "vitest";
import {
  columnOf,
  currentPageOf,
  pageAt,
  pagesBetween,
  placeAt,
  pointAt,
  scrollTopOf,
  spotOf,
} from "./column";

// An upright page, a rotated one, a small one and a poster, over and over.
const sizes = Array.from(
  { length: 400 },
  (_none, index) =>
    [
      { width: 612, height: 792 },
      { width: 792, height: 612 },
      { width: 210.5, height: 297.3 },
      { width: 2384, height: 3370 },
    ][index % 4]!,
);

describe("the column of pages", () => {
  it("leaves the same gap around pages of any size", () => {
    const column = columnOf(sizes.slice(0, 3), 1.25);
    // At zoom 1.25 the heights are 990, 765 and 371.625, the last rounded to 372. The rotated
    // page, 990 wide, sets the column's width.
    expect(column.tops).toEqual([16, 16 + 990 + 16, 16 + 990 + 16 + 765 + 16]);
    expect(column.height).toBe(column.tops[2]! + 372 + 16);
    expect(column.width).toBe(990 + 32);
  });

  it("tells which pages lie where", () => {
    const column = columnOf(sizes.slice(0, 3), 1);
    // Page 1 spans 16 to 808 and page 2 begins at 824, so 823 lies in the gap and still counts as
    // page 1.
    expect([0, 16, 823, 824, 99_999].map((y) => pageAt(column, y))).toEqual([1, 1, 1, 2, 3]);
    expect(pagesBetween(column, 800, 900)).toEqual({ first: 1, last: 2 });
    // Only the gap above page 2 is left of page 1.
    expect(pagesBetween(column, 810, 900)).toEqual({ first: 2, last: 2 });
    // The page that takes the view's upper third counts, not the one that is nearly gone.
    expect(currentPageOf(column, 700, 800)).toBe(2);
    expect(currentPageOf(column, 0, 100)).toBe(1);
  });

  it.each([0, 8, 500.5, 30_000, 123_456])("comes back to the place at %d", (scrollTop) => {
    const column = columnOf(sizes, 1.25);
    expect(scrollTopOf(column, placeAt(column, scrollTop))).toBeCloseTo(scrollTop, 6);
  });

  it("keeps a point of a late page where it is, whatever the zoom: gaps do not grow with it", () => {
    const before = columnOf(sizes, 1.25);
    const width = 3000;
    // Index 350 is a small page, 263 wide here, so its left edge is at 1368.5 and x lies on it.
    const at = { x: 1400, y: before.tops[350]! + 200 };
    const point = pointAt(before, width, at.x, at.y);
    expect(point.page).toBe(351);
    for (const zoom of [0.5, 1.26, 4]) {
      const after = columnOf(sizes, zoom);
      const spot = spotOf(after, width, point, sizes[350]!);
      const again = pointAt(after, width, spot.x, spot.y);
      expect(again.page).toBe(351);
      expect(again.x).toBeCloseTo(point.x, 6);
      expect(again.y).toBeCloseTo(point.y, 6);
    }
  });
});
