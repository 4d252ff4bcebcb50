/*
 * Checks how printed page labels are shown, looked up and discarded, and how typed input finds a
 * page, on a document whose first four pages have roman numbers.
 */
import { expect, it } from "vitest";
import { pageFor } from "../viewer/pageFor";
import {
  meaningfulPageLabels,
  pageNumberWithPrinted,
  pageOfPrintedLabel,
  pdfPageCaption,
} from "./pageLabels";

const pageLabels = ["i", "ii", "iii", "iv", "1", "2", "3", "4"];

it("names pages by what is printed on them", () => {
  expect(pdfPageCaption({ pageLabels }, 5)).toBe("PDF page 5 (printed p. 1)");
  expect(pdfPageCaption({ pageLabels: null }, 5)).toBe("PDF page 5");
  expect(pageNumberWithPrinted({ pageLabels }, 3)).toBe("3 (iii)");
  expect(pageOfPrintedLabel(pageLabels, "III")).toBe(3);
  expect(pageOfPrintedLabel(null, "1")).toBeNull();
});

it("leaves out labels that only repeat the numbers", () => {
  expect(meaningfulPageLabels(["1", "2", null], 3)).toBeNull();
  // One label that differs from its page number keeps the whole list, filled up with "" to the
  // page count.
  expect(meaningfulPageLabels(["1", "A", null], 4)).toEqual(["1", "A", "", ""]);
  expect(meaningfulPageLabels(null, 4)).toBeNull();
});

// "4" goes to page 4, although page 8 prints that label: the page number wins. Labels must match
// in case here.
it.each([
  ["4", 4],
  [" 8 ", 8],
  ["iv", 4],
  ["IV", null],
  ["9", null],
  ["0", null],
  ["2.5", null],
  ["", null],
])("typed %j goes to page %s", (typed, page) => {
  expect(pageFor(typed, 8, pageLabels)).toBe(page);
});
