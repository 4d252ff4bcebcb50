/*
 * Checks that a text read with `documentOf` and written with `contentOf` comes back unchanged,
 * mixed line ends included, and that inserted lines take the file's own line end.
 */
import { expect, test } from "vitest";
import { contentOf, documentOf, lineEndOf } from "./lineEnds";

test.each(["a\nb\n", "a\r\nb\r\n", "\r\na\r\n", "a\r\nb\nc\r\n", "a\rb", "", "no end"])(
  "a file's lines end as they did after it was edited: %j",
  (content) => {
    expect(contentOf(documentOf(content), lineEndOf(content))).toBe(content);
  },
);

test("new lines of a Windows file end like the others", () => {
  const lineEnd = lineEndOf("a\r\nb");
  expect(contentOf(documentOf("a\r\nb").replace(1, 1, documentOf("\nnew")), lineEnd)).toBe("a\r\nnew\r\nb");
});
