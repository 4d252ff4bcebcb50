/*
 * Checks that `readNotebookText` hands each object back as the exact text that the file holds, and
 * that it refuses other input with a fitting sentence. The table of refusals tells apart text that
 * is not JSON, JSON that is not a notebook, and objects whose ids are missing or shared.
 */
import { expect, it } from "vitest";
import { readNotebookText } from "./notebookText";

const UNREADABLE = "This file is not a notebook (it could not be read).";
const NO_ID = "This notebook is damaged: something on its pages has no id.";

it("takes a file apart and leaves each object the text that it was", () => {
  // Spaces, escapes and `-2e-3` are there on purpose: parsing and writing the object again would
  // change them, for instance to `-0.002`.
  const ink = '{ "type":"sketch", "id":"ü\\"\\\\", "content":{"points":[[1.5,-2e-3],[0,0]],"color":null} }';
  const text = `\n{"title":"Ölçüm ∂","objects":[\n${ink} ,{"id":"b","type":"","x":true}],"größe":{"id":1}}\n`;
  const { fields, objects } = readNotebookText(Buffer.from(text));
  expect(fields).toEqual({ title: "Ölçüm ∂", größe: { id: 1 } });
  expect([...objects.keys()]).toEqual(['ü"\\', "b"]);
  expect(objects.get('ü"\\')?.toString()).toBe(ink);
});

it.each([
  ['{"objects":[{"id":"a","type":"sketch","content":{"points":[[1,2],[3', UNREADABLE],
  ['{"objects":[{"id":"a","type":"sketch"}]', UNREADABLE],
  ['{"objects":[{"id":"a","type":"sketch"}]} more', UNREADABLE],
  ['{"objects":[{"id":"a","type":"sketch"}{"id":"b","type":"sketch"}]}', UNREADABLE],
  ['{"objects":[{"id":"a","type":"sketch","points":[1,,2]}]}', UNREADABLE],
  ['{"objects":[{"id":"a","type":"sketch","points":[1,2}]}', UNREADABLE],
  ['{"objects":[{"id":"a","type":"sketch","x":1-2}]}', UNREADABLE],
  ['{"objects":[\n<<<<<<< ours\n{"id":"a","type":"sketch"}]}', UNREADABLE],
  ["", UNREADABLE],
  ["[]", "This file is not a notebook."],
  ['{"objects":{}}', "This file is not a notebook."],
  ['{"objects":[{"id":"","type":"sketch"}]}', NO_ID],
  ['{"objects":["a"]}', NO_ID],
  [
    '{"objects":[{"id":"a","type":"sketch"},{"id":"a","type":"image"}]}',
    "This notebook is damaged: two things on its pages share an id.",
  ],
])("refuses %s", (text, message) => {
  // Given a string, `toThrow` asks only that the message contains it.
  expect(() => readNotebookText(Buffer.from(text))).toThrow(message);
});
