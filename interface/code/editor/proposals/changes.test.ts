/*
 * Checks the offset arithmetic behind proposals: moving changes past a user's edits, mapping
 * single offsets, applying changes to a text and fitting the final newline.
 */
import { expect, test } from "vitest";
import {
  applyChangesToText,
  fitTrailingNewline,
  mapThroughDiff,
  rebaseChanges,
  type DiffRange,
} from "./changes";

/** The user put `length` characters in place of those from `from` to `to`. */
const edit = (from: number, to: number, length: number): DiffRange => ({
  fromA: from,
  toA: to,
  fromB: from,
  toB: from + length,
});
/**
 * One change replaces four characters, the other replaces none; both begin at 10, so the cases
 * differ at that edge.
 */
const replace = { from: 10, to: 14, insert: "new" };
const insert = { from: 10, to: 10, insert: "new" };

// The last column is the expected shift, or null for a conflict. In the first case 7 characters
// replace 2, which moves the change by 5.
test.each([
  ["an edit before it moves it", replace, edit(2, 4, 7), 5],
  ["an edit behind it leaves it", replace, edit(20, 24, 0), 0],
  ["an edit that ends where it begins moves it", replace, edit(8, 10, 3), 1],
  ["an edit that begins where it ends leaves it", replace, edit(14, 16, 9), 0],
  ["an edit within it is a conflict", replace, edit(11, 12, 1), null],
  ["an edit around it is a conflict", replace, edit(5, 20, 1), null],
  ["two insertions at one point are a conflict", insert, edit(10, 10, 3), null],
  ["an insertion where a replacement begins moves it", replace, edit(10, 10, 3), 3],
])("%s", (_name, change, userEdit, shift) => {
  const moved = shift === null ? null : [{ ...change, from: change.from + shift, to: change.to + shift }];
  expect(rebaseChanges([change], [userEdit])).toEqual(moved);
});

test("what is typed at the edges of a passage falls inside it", () => {
  // The second edit is written out because its new position, 22, includes the 2 characters
  // inserted before it, which the helper does not add.
  const edits = [edit(10, 10, 2), { fromA: 20, toA: 20, fromB: 22, toB: 25 }];
  expect([mapThroughDiff(10, edits, -1), mapThroughDiff(20, edits, 1)]).toEqual([10, 25]);
  expect(mapThroughDiff(30, edits, 1)).toBe(35);
});

test("changes apply in order, and never outside the text", () => {
  const changes = [
    { from: 0, to: 1, insert: "" },
    { from: 1, to: 1, insert: "xy" },
  ];
  expect(applyChangesToText("abc", changes)).toBe("xybc");
  // Reversed, the insertion at 1 comes first, and the change from 0 then lies behind what was
  // already copied.
  expect(() => applyChangesToText("abc", changes.toReversed())).toThrow("change 0–1 is out of order");
  expect(() => applyChangesToText("abc", [{ from: 2, to: 4, insert: "" }])).toThrow("3-character");
});

test.each([
  ["a\n", "b", "b\n"],
  ["a", "b\r\n\r\n", "b"],
  ["a\n", "b\r\nc\r\n", "b\nc\n"],
])("%j rewritten as %j becomes %j", (old, answer, expected) => {
  expect(fitTrailingNewline(old, answer)).toBe(expected);
});
