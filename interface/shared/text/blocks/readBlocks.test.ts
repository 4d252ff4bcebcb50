/*
 * Checks how text is read into blocks, both in one go and from an earlier reading of a shorter
 * text. Reading on must give the same blocks as reading afresh, and must also hand back the same
 * objects for finished groups and rows, since the memoised views compare by identity. One sample
 * answer serves several of the tests.
 */
import { describe, expect, it } from "vitest";
import { displayEquations } from "../../../../bridge/rules/equations";
import { readBlocks, type Block, type Reading } from "./readBlocks";

function blocksOf(text: string, earlier?: Reading): Block[] {
  return readBlocks(text, earlier).groups.flat();
}

/**
 * Holds the awkward cases: dollars inside code, a blank line between table rows, an environment
 * nested in another, a pipe without a table, a stray `$$`, a fence within a longer fence, and a
 * last fence that never closes.
 */
const ANSWER = [
  "# Result",
  "The sum $a + b$ follows: $$E = mc^2$$ as said.",
  "",
  "| n | value |",
  "|--:|:--|",
  "| 1 | $|x|$ `a|b` |",
  "",
  "| 2 | $$y$$ |",
  "",
  "- first",
  "      - deep",
  "3. third",
  "```python",
  "cost = '$$'",
  "",
  "print(cost)",
  "```",
  "\\begin{align}",
  "A &= \\begin{pmatrix} 1 \\\\ 2 \\end{pmatrix}",
  "\\end{align}",
  "a | b",
  "no table",
  "> quoted",
  "A stray $$ here",
  "and more",
  "---",
  "````markdown",
  "```",
  "$$a$$",
  "```",
  "````",
  "```",
  "open",
].join("\n");

describe("readBlocks", () => {
  it("reads lines, tables, code and display equations", () => {
    expect(blocksOf(ANSWER)).toMatchObject([
      { kind: "heading", level: 2, text: "Result" },
      { kind: "paragraph", text: "The sum $a + b$ follows: " },
      { kind: "equation", source: "$$E = mc^2$$", number: 1 },
      { kind: "paragraph", text: " as said." },
      { kind: "gap" },
      {
        kind: "table",
        table: {
          header: ["n", "value"],
          align: ["right", "left"],
          rows: [
            ["1", "$|x|$ `a|b`"],
            ["2", "$$y$$"],
          ],
        },
      },
      { kind: "gap" },
      { kind: "bullet", indent: 0, text: "first" },
      { kind: "bullet", indent: 48, text: "deep" },
      { kind: "numbered", marker: "3.", text: "third" },
      { kind: "code", info: "python", code: "cost = '$$'\n\nprint(cost)", isOpen: false },
      { kind: "equation", number: 2 },
      { kind: "paragraph", text: "a | b" },
      { kind: "paragraph", text: "no table" },
      { kind: "quote", text: "quoted" },
      { kind: "paragraph", text: "A stray $$ here" },
      { kind: "paragraph", text: "and more" },
      { kind: "rule" },
      { kind: "code", info: "markdown", code: "```\n$$a$$\n```", isOpen: false },
      { kind: "code", info: "", code: "open", isOpen: true },
    ]);
  });

  it("reads a text that grows by pieces as it reads the whole", () => {
    for (const size of [1, 7, 40]) {
      let reading: Reading | undefined;
      // Runs past the length by up to one step, so that the last slice is the whole text for every
      // size.
      for (let end = size; end < ANSWER.length + size; end += size) {
        const text = ANSWER.slice(0, end);
        reading = readBlocks(text, reading);
        expect(reading.groups.flat(), text.slice(-60)).toEqual(blocksOf(text));
      }
    }
  });

  it("keeps what a longer text does not change", () => {
    const start = "word\n\n".repeat(200);
    const before = readBlocks(start);
    const after = readBlocks(`${start}more`, before);
    // Makes sure that the comparison below has enough groups to mean something.
    expect(before.groups.length).toBeGreaterThan(10);
    // `===` asks for the same group, not an equal one. The last group is left out because new text
    // may still join it.
    expect(before.groups.slice(0, -1).every((group, index) => group === after.groups[index])).toBe(true);
  });

  it("reads a line without end in parts, each only once", () => {
    // 60 000 characters without a line break. The first reading sees 45 000 and must settle more
    // than 25 000 of them.
    const text = "on and on ".repeat(6000);
    const before = readBlocks(text.slice(0, 45_000));
    expect(before.settled.end).toBeGreaterThan(25_000);
    expect(blocksOf(text, before)).toEqual(blocksOf(text));
  });

  it("counts the same equations as the host", () => {
    const shown = blocksOf(ANSWER).filter((block) => block.kind === "equation");
    // Both must pass over the `$$` in code and in the table cell, which leaves two equations,
    // numbered from 1.
    expect(shown.map((block) => block.source)).toEqual(displayEquations(ANSWER));
    expect(shown.map((block) => block.number)).toEqual([1, 2]);
  });

  it("keeps the rows of a table that goes on", () => {
    const rowsOf = (reading: Reading) =>
      reading.groups.flat().flatMap((block) => (block.kind === "table" ? block.table.rows : []));
    // The text stops in the middle of a row: `| 3 |` has one cell until ` 4 |` completes it as 3
    // and 4.
    const before = readBlocks("| a | b |\n|---|---|\n| 1 | 2 |\n| 3 |");
    const after = readBlocks(`${before.text} 4 |\n| 5 | 6 |\n`, before);
    expect(rowsOf(after)).toEqual([
      ["1", "2"],
      ["3", "4"],
      ["5", "6"],
    ]);
    // `toBe` demands the very same array, which lets the memoised table row skip its redraw.
    expect(rowsOf(after)[0]).toBe(rowsOf(before)[0]);
  });
});
