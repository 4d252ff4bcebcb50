/*
 * Pins down where a long page is cut, with each result written as one line of top–bottom pairs.
 */
import { describe, expect, it } from "vitest";
import { paginateForPdf } from "./pageCuts";

const cuts = (...values: Parameters<typeof paginateForPdf>): string =>
  paginateForPdf(...values)
    .map(({ top, bottom }) => `${top}–${bottom}`)
    .join(" ");

describe("a long page", () => {
  // With the default gap of 8, the object ending at 90 cuts at 98. One ending at 40 lies above 45%
  // of the page and is ignored.
  it.each([
    ["below the last object that fits", [250, 100, [30, 90, 170]], "0–98 98–178 178–250"],
    ["where the page ends, when objects end too early", [250, 100, [40]], "0–100 100–200 200–250"],
    ["below an object that ends with the page", [150, 100, [100]], "0–108 108–150"],
    ["not at all without a height", [0, 100, []], ""],
    ["into no more pages than allowed", [1e6, 100, [], { maxPages: 2 }], "0–100 100–200"],
  ] as [string, Parameters<typeof paginateForPdf>, string][])("is cut %s", (_name, values, expected) => {
    expect(cuts(...values)).toBe(expected);
  });
});
