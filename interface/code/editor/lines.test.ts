/*
 * Checks the text rules of the editor: reading a typed line number, finding the lines of a
 * selection, removing shared indentation and quoting code for a chat. No editor view is needed; a
 * bare EditorState is enough.
 */
import { EditorSelection, EditorState } from "@codemirror/state";
import { expect, test } from "vitest";
import { formatChatQuote } from "./chatQuote";
import { parseGoToLine } from "./goToLine";
import { dedentLines, selectionLineSpan } from "./lines";

test.each([
  ["42", 42, 1],
  ["42 : 7", 42, 7],
  ["+10", 30, 1],
  ["-10", 10, 1],
  ["+10%", 30, 1],
  ["50%", 50, 1],
  [":5", 20, 5],
  ["0", 1, 1],
  ["900", 100, 1],
])("%j leads from line 20 of 100 to line %i, column %i", (input, line, column) => {
  expect(parseGoToLine(input, 20, 100)).toEqual({ line, column });
});

test.each(["", "+", "%", "+:5", "abc", "1:2:3"])("%j leads nowhere", (input) => {
  expect(parseGoToLine(input, 20, 100)).toBeNull();
});

test("a selection that ends at the start of a line leaves that line out", () => {
  const state = EditorState.create({ doc: "one\ntwo\nthree\nfour" });
  expect(selectionLineSpan(state, EditorSelection.range(5, 14))).toEqual({ first: 2, last: 3 });
  expect(selectionLineSpan(state, EditorSelection.cursor(8))).toEqual({ first: 3, last: 3 });
});

test("lines lose the indentation that they share, whatever blank lines have", () => {
  // The shared indentation is 4, from `if x:`. The line of two spaces has no say in that and loses
  // just the two it has.
  expect(dedentLines("    if x:\n\n        y()\n  \n")).toBe("if x:\n\n    y()\n\n");
});

test("a quote says where it comes from, in a fence longer than any within", () => {
  const quote = { title: "a.py", lines: { first: 2, last: 3 }, text: "x\r\n```\r\n", unsaved: true } as const;
  expect(
    formatChatQuote({ ...quote, filePath: "/p/my data/a.py", projectDir: "/p", grammar: "python" }),
  ).toBe(
    'From @"my data/a.py", lines 2-3 (edited, not saved: the file on disk differs):\n\n````python\nx\n```\n````',
  );
  expect(formatChatQuote(quote)).toMatch(/^From the unsaved buffer a\.py, lines 2-3:\n/);
});
