/*
 * Checks the names `downloadName` makes from Unix and Windows paths, a web address and a folder.
 */
import { expect, it } from "vitest";
import { downloadName } from "./download";

it.each([
  ["/home/me/papers/Notes.PDF", "Notes.PDF"],
  ["C:\\papers\\draft.v2", "draft.v2.pdf"],
  ["https://papers.test/1234", "1234.pdf"],
  ["/home/me/", "document.pdf"],
])("saves %s as %s", (path, name) => {
  expect(downloadName(path)).toBe(name);
});
