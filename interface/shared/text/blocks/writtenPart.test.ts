/*
 * Runs `writtenPart` from offset 0 over pairs of a growing text and the part of it that may be
 * shown.
 */
import { expect, it } from "vitest";
import { writtenPart } from "./writtenPart";

// The 80 repeats make 800 characters: past the 600 that a plain formula may stay open, within the
// 4000 of an environment.
it.each([
  ["The sum $a$ and $b^", "The sum $a$ and "],
  ["First\n$$x = 1$$\nthen $$\\frac{1}", "First\n$$x = 1$$\nthen "],
  ["\\begin{align}\na &= b \\\\", ""],
  [`So $$\\begin{aligned} ${"a &= b \\\\ ".repeat(80)}`, "So "],
  ["The price is $5 today", "The price is $5 today"],
  ["```sh\necho $HOME", "```sh\necho $HOME"],
  [`A stray $$ ${"and words ".repeat(80)}`, `A stray $$ ${"and words ".repeat(80)}`],
  ["Done: $a$ and $$b$$.", "Done: $a$ and $$b$$."],
])("%j", (text, written) => {
  expect(writtenPart(text, 0)).toBe(written);
});
