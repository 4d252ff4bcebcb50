/*
 * Checks the history functions on plain values, without a frame: moving, dropping what lay ahead,
 * wandering and redirects.
 */
import { expect, it } from "vitest";
import { arriveAt, canGo, currentAddress, go, startHistory, visit } from "./frameHistory";

it("goes back and forward, and forgets what lay ahead when another page is opened", () => {
  const there = visit(visit(startHistory("a"), "b"), "c");
  const back = go(go(there, -1), -1);
  expect([currentAddress(back), canGo(back, -1), canGo(back, 1)]).toEqual(["a", false, true]);
  // From index 0 only "a" is kept, so the addresses become "a" and "d".
  const elsewhere = visit(back, "d");
  expect([currentAddress(elsewhere), canGo(elsewhere, 1)]).toEqual(["d", false]);
  expect(currentAddress(go(elsewhere, -1))).toBe("a");
});

it("leads back from a followed link to the page that held it", () => {
  const followed = { ...visit(startHistory("a"), "b"), wandered: true };
  // The index stays at 1 and only `wandered` is cleared, so the way back leads to "b" and not to
  // "a".
  expect(currentAddress(go(followed, -1))).toBe("b");
  expect(canGo({ ...startHistory("a"), wandered: true }, -1)).toBe(true);
});

it("remembers the address where a redirect ended", () => {
  const arrived = arriveAt(visit(startHistory("a"), "b"), "b/en");
  // Replaced in place, so going back from "b/en" leads to "a" and not into the redirect again.
  expect(arrived.addresses).toEqual(["a", "b/en"]);
});
