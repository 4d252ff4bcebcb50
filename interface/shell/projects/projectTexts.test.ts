/*
 * Checks the wording helpers at their thresholds: most rows of the time tables sit on a limit or a
 * second to a minute beside it, so a shifted comparison or a changed rounding shows up. The
 * remaining tests pin how long paths are cut and which character stands for a name.
 */
import { describe, expect, it } from "vitest";
import { initialLetter, recencyGroup, relativeTime, shortenPath } from "./projectTexts";

const HOUR = 3600;
const DAY = 24 * HOUR;

it.each([
  [-5, "just now"],
  [59, "just now"],
  [60, "1 min ago"],
  [HOUR - 1, "59 min ago"],
  [HOUR, "1 h ago"],
  [7 * DAY - 1, "6 d ago"],
  [7 * DAY, "1 w ago"],
  [34 * DAY, "4 w ago"],
  [35 * DAY, "1 mo ago"],
  [359 * DAY, "11 mo ago"],
  [360 * DAY, "1 y ago"],
  [730 * DAY, "2 y ago"],
])("%i seconds ago reads %s", (elapsed, expected) => {
  // The base is far from zero because a time of 0 counts as missing and would read as an empty
  // string.
  expect(relativeTime(1e9, 1e9 + elapsed)).toBe(expected);
});

describe("recency", () => {
  // Local 15:00, so midnight lies exactly 15 hours back: 15 h less a second is still today, 15 h
  // and a minute is not.
  const now = new Date(2026, 4, 20, 15, 0, 0);
  const before = (seconds: number): number => now.getTime() / 1000 - seconds;
  it.each([
    [before(15 * HOUR - 1), "Today"],
    [before(-60), "Today"],
    [before(15 * HOUR + 60), "This week"],
    [before(7 * DAY + 1), "This month"],
    [before(31 * DAY), "Earlier"],
    [undefined, "Earlier"],
  ])("puts %s into %s", (time, expected) => {
    expect(recencyGroup(time, now)).toBe(expected);
  });
});

it("cuts long paths in the middle, to the letter", () => {
  const path = `/home/${"a".repeat(59)}`;
  expect(path).toHaveLength(65);
  // For the default of 64 the tail is floor(63 * 0.6) = 37 and the head 64 - 1 - 37 = 26.
  expect(shortenPath(path)).toBe(`${path.slice(0, 26)}…${path.slice(-37)}`);
  expect(shortenPath(path, 50)).toHaveLength(50);
  expect(shortenPath("C:\\Users\\anna\\Documents\\thesis")).toBe("~\\Documents\\thesis");
  expect(shortenPath("/home/anna/thesis")).toBe("/home/anna/thesis");
});

it.each([
  ["3D prints", "3"],
  ["élan", "É"],
  ["— —", "·"],
])("%s begins with %s", (name, expected) => {
  expect(initialLetter(name)).toBe(expected);
});
