/*
 * Checks that hits found in folded text come back as the right letters of the original items.
 * `found` cuts each segment out of its item, so a wrong offset shows as wrong letters. Offsets
 * hold only while folding keeps a character's length, which the last test checks by code point.
 */
import { describe, expect, it } from "vitest";
import { fold } from "../document/searchableText";
import { matchFindQuery } from "./matchFindQuery";

const item = (str: string, hasEOL = false) => ({ str, hasEOL });

/** The found texts, the pieces of one hit joined by "|". */
function found(items: { str: string; hasEOL: boolean }[], query: string): string[] {
  return matchFindQuery(items, query).map((segments) =>
    segments.map(({ idx, start, end }) => items[idx]!.str.slice(start, end)).join("|"),
  );
}

describe("finding in a page", () => {
  const page = [
    item("The Boundary"),
    item(" ", true),
    item("condition holds", true),
    item("at the bound"),
    item("ary."),
  ];

  // The line end after "holds" matches the query's blank but belongs to no item, so it yields no
  // piece; the item " " does.
  it.each([
    ["  boundary   CONDITION ", ["Boundary| |condition"]],
    ["holds at", ["holds|at"]],
    ["boundary", ["Boundary", "bound|ary"]],
    ["conditions", []],
    ["   ", []],
  ])("finds %j", (query, expected) => {
    expect(found(page, query)).toEqual(expected);
  });

  it("finds hits that do not overlap", () => {
    expect(found([item("aaaa")], "aa")).toEqual(["aa", "aa"]);
  });

  // Plain lower-casing makes two code units of "İ", so the two in front would shift the marks by
  // two.
  it.each([
    ["İİ İstanbul", "istanbul", "İstanbul"],
    ["İİ İstanbul", "İSTANBUL", "İstanbul"],
    ["ΟΔΟΣ μεγάλη", "οδοσ", "ΟΔΟΣ"],
    ["ΟΔΟΣ μεγάλη", "οδος μ", "ΟΔΟΣ μ"],
  ])("marks the right letters of %s", (text, query, expected) => {
    expect(found([item(text)], query)).toEqual([expected]);
  });

  it("folds every character in its place", () => {
    for (let code = 0; code < 0x1_ffff; code += 1) {
      if (code >= 0xd800 && code < 0xe000) continue;
      const character = String.fromCodePoint(code);
      if (fold(character).length !== character.length)
        expect.fail(`U+${code.toString(16)} changes its length`);
    }
  });
});
