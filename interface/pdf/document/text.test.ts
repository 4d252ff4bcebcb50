/*
 * Checks the way from the engine's runs to positioned items, then to lines and plain text. The
 * pages are 800 units high and upright, so a baseline at y lies 800 - y below the top.
 */
import { describe, expect, it } from "vitest";
import { groupTextLines, pagePlainText, textInRect, textItemsFromContent, type TextItem } from "./text";

const run = (str: string, x: number, y: number, size = 10, more = {}) => ({
  str,
  transform: [size, 0, 0, size, x, y],
  width: str.length * 5,
  ...more,
});

describe("the text of a page", () => {
  it("keeps every run in its place, with its box from the top left corner", () => {
    const items = textItemsFromContent(
      [
        run("ab\u0001\tc", 10, 700),
        null,
        {},
        { str: "" },
        run("\u0002", 0, 0, 0, { height: 7, hasEOL: true }),
      ],
      800,
    );
    // `null` and `{}` have no text and are skipped, while empty texts keep their place. The last
    // run has a zero matrix, so its height of 7 becomes the size.
    expect(items.map((item) => [item.str, item.size, item.hasEOL])).toEqual([
      ["ab\tc", 10, false],
      ["", 1, false],
      ["", 7, true],
    ]);
    // The width still counts the removed control character: 5 × 5 = 25. The baseline is at 100, so
    // the box runs from 100 - 8.5 to 100 + 2.
    expect(items[0]).toMatchObject({ x0: 10, x1: 35, top: 91.5, bottom: 102 });
    expect(items[1]).toMatchObject({ x0: 0, x1: 0, top: 799.15 });
  });

  it("groups runs that stand beside each other into lines", () => {
    const items = textItemsFromContent(
      [
        run("right", 200, 700),
        run("left", 10, 701),
        run("below", 10, 688),
        run("BIG", 300, 695, 30),
        run(" ", 0, 700),
      ],
      800,
    );
    // "BIG" has nearly the same middle as "left", but its box is 21 units taller, so it stays
    // apart. The blank run is left out.
    expect(groupTextLines(items).map((line) => line.items.map((item) => item.str))).toEqual([
      ["BIG"],
      ["left", "right"],
      ["below"],
    ]);
  });

  it("reads as plain text, whole or inside a rectangle", () => {
    const ended = { hasEOL: true };
    const items: TextItem[] = textItemsFromContent(
      [
        run("one ", 10, 700, 10, ended),
        run("", 10, 690, 10, ended),
        run("", 10, 680, 10, ended),
        run("two", 10, 670),
        run("three", 100, 670, 10, ended),
      ],
      800,
    );
    // Three line ends in a row shrink to two, and runs without a line end are joined directly.
    expect(pagePlainText(items)).toBe("one\n\ntwothree");
    // "two" ends at x = 25, left of the rectangle. Unlike the plain text, the runs here are joined
    // with a blank.
    expect(textInRect(groupTextLines(items), { x: 90, y: 120, width: 50, height: 20 })).toBe("three");
    expect(textInRect(groupTextLines(items), { x: 0, y: 0, width: 500, height: 500 })).toBe("one\ntwo three");
  });
});
