/*
 * Cleans each sample twice, whole and one character at a time, and expects both ways to agree.
 */
import { describe, expect, it } from "vitest";
import { AnswerCleaner, stripInternalThinking } from "./hiddenText";

describe("stripInternalThinking", () => {
  it.each([
    ["<think>why not</think>The answer", "The answer"],
    ["<|channel>thought\nlong\nthought<channel|> Yes", " Yes"],
    ["a\n```python:run\nx = 1\n```\nb", "a\nb"],
    ["a\n```research:anything\nx", "a"],
    ["```python\nlet x = 1\nI will stay\n\n\nend\n```", "```python\nlet x = 1\nI will stay\n\n\nend\n```"],
    ["Let's search for it.\nReady.\nLet A be a matrix.", "Let A be a matrix."],
    ["Report section 2\n1. Derive the result", "1. Derive the result"],
    ["````md\n```plan\nx\n```\n````\nSection: b", "````md\n```plan\nx\n```\n````"],
    [
      "Starting with the energy $E$, we find\nNow we integrate.",
      "Starting with the energy $E$, we find\nNow we integrate.",
    ],
    ["[Tool Result] 5 files\nWell known facts stay.", "Well known facts stay."],
    ["\n\na\n\n\n\nb\n<turn|>\n", "a\n\nb"],
  ])("%j", (text, clean) => {
    const { cleanContent, hasThinking } = stripInternalThinking(text);
    expect(cleanContent).toBe(clean);
    // The pattern picks out, by their beginnings, the three samples with nothing internal in them;
    // a new sample of that sort must match it too. The last one loses its "<turn|>" line, which is
    // dropped without counting as thinking.
    expect(hasThinking).toBe(!/^(```python\n|Starting|\n)/.test(text));
    const cleaner = new AnswerCleaner();
    // Pieces must be added in order to one cleaner, and only the result after the last covers the
    // whole text.
    expect([...text].map((piece) => cleaner.add(piece)).at(-1)).toMatchObject({ cleanContent, hasThinking });
  });
});
