/*
 * Checks that a file's line ends and its Unicode mark survive reading and writing, though the
 * editor's text contains no mark.
 */
import { expect, test } from "vitest";
import { contentOf, documentOf, formOf } from "./textForm";

test.each(["a\nb\n", "a\r\nb\r\n", "\r\na\r\n", "a\r\nb\nc\r\n", "a\rb", "", "no end", "\ufeffa\r\nb"])(
  "a file keeps its form after it was edited: %j",
  (content) => {
    expect(contentOf(documentOf(content), formOf(content))).toBe(content);
  },
);

test("new lines of a Windows file end like the others, and its mark is no part of the text", () => {
  const content = "\ufeffa\r\nb";
  const document = documentOf(content);
  expect(document.line(1).text).toBe("a");
  // The inserted text has no mark of its own; the one written comes from the original's form.
  expect(contentOf(document.replace(1, 1, documentOf("\nnew")), formOf(content))).toBe("\ufeffa\r\nnew\r\nb");
});
