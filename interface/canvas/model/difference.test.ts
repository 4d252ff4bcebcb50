/*
 * Runs `differenceOf` over pairs of short lists built from the same few blocks, and checks the ids
 * it reports as removed and added together with `keepsOrder`.
 */
import { describe, expect, it } from "vitest";
import { differenceOf } from "./difference";
import { block } from "./testObjects";

const [a, b, c, d] = [block("a"), block("b"), block("c"), block("d")];
/**
 * A new object under the old id: comparison by identity lists `b` as both removed and added, while
 * the order, judged by id, still holds.
 */
const changedB = { ...b, x: 7 };

describe("what changed between two lists", () => {
  it.each([
    ["an appended object", [a, b], [a, b, c], [], ["c"], true],
    ["a changed one", [a, b, c], [a, changedB, c], ["b"], ["b"], true],
    ["a removed one", [a, b, c], [a, c], ["b"], [], true],
    ["all three at once", [a, b, c], [changedB, c, d], ["a", "b"], ["b", "d"], true],
    ["one put back between others", [a, c], [a, b, c], [], ["b"], false],
    ["another order", [a, b, c], [b, a, c], [], [], false],
  ])("%s", (_name, before, after, removed, added, keepsOrder) => {
    const difference = differenceOf(before, after);
    expect(difference.removed.map(({ id }) => id)).toEqual(removed);
    expect(difference.added.map(({ id }) => id)).toEqual(added);
    expect(difference.keepsOrder).toBe(keepsOrder);
  });
});
