/*
 * Checks the composer's text helpers with plain input and output: pastes must survive being packed
 * into a message and split out again, and mentions must be found, read at the caret and replaced.
 */
import { expect, it } from "vitest";
import { insertMention, mentionAtCaret, splitMentions } from "./mentions";
import { composeMessageText, isLongPaste, splitPastedBlocks } from "./messageText";

it("carries pastes through a message unchanged", () => {
  // The blank edges matter: only the typed text is trimmed, and the line breaks next to the tags
  // are not part of the paste.
  const pastes = ["\n  first\n", "second"];
  const message = composeMessageText("  Look at these  ", pastes);
  expect(
    splitPastedBlocks(message)
      .filter((piece) => piece.kind === "paste")
      .map((piece) => piece.text),
  ).toEqual(pastes);
  expect(message).toMatch(/^Look at these\n\n<pasted_text n="1">/);
  expect(composeMessageText("  ", [])).toBe("");
});

// Fourteen line breaks make 15 lines, which reaches the line limit with only 14 characters.
it.each([
  ["a".repeat(1200), true],
  ["a".repeat(1199), false],
  ["\n".repeat(14), true],
])("knows a long paste", (text, isLong) => {
  expect(isLongPaste(text)).toBe(isLong);
});

it.each([
  ["see @a/b.py, and me@home.org", ["@a/b.py,"]],
  ['@"my file.md" @"open @x', ['@"my file.md"', "@x"]],
])("finds the mentions in %j", (text, mentions) => {
  expect(
    splitMentions(text)
      .filter((piece) => piece.kind === "mention")
      .map((piece) => piece.text),
  ).toEqual(mentions);
});

it("puts the picked file in place of what was typed", () => {
  const text = "In @fi we fit";
  const typed = mentionAtCaret(text, 6);
  expect(typed).toEqual({ start: 3, query: "fi" });
  expect(insertMention(text, 3, 6, "my code/fit.py").text).toBe('In @"my code/fit.py" we fit');
});
