/*
 * Checks how hits become marks and how marks cut a text, without a DOM.
 */
import { expect, it } from "vitest";
import { cutAtMarks, marksByPage } from "./findMarks";

it("cuts a text at its marks and leaves overlapping ones out", () => {
  const mark = (start: number, end: number, isCurrent = false) => ({ idx: 0, start, end, isCurrent });
  // Given out of order on purpose. Once sorted, the mark from 2 to 4 starts before 3, where the
  // previous one ends, and is skipped.
  const pieces = cutAtMarks("abcdefgh", [mark(5, 7, true), mark(1, 3), mark(2, 4)]);
  expect(
    pieces.map(({ text, mark }) => (mark ? `[${text}${mark.isCurrent ? "!" : ""}]` : text)).join(""),
  ).toBe("a[bc]de[fg!]h");
});

it("marks every piece of the hit that is gone to", () => {
  const seg = { idx: 3, start: 0, end: 2 };
  const marks = marksByPage(
    [
      { page: 2, segs: [seg] },
      { page: 2, segs: [seg, { ...seg, idx: 4 }] },
    ],
    1,
  );
  expect(marks.get(2)?.map((mark) => mark.isCurrent)).toEqual([false, true, true]);
});
