/*
 * Checks the document index against small PDFs built in memory, and the outline helpers against
 * hand-made entries. The index tests go through the real engine, from the bytes of a file to page
 * texts, bookmarks and labels. The outline tests need no document, since page ranges and listings
 * follow from the order, level and page of the entries alone.
 */
import type { PDFDocumentProxy } from "pdfjs-dist";
import { getDocument } from "pdfjs-dist/legacy/build/pdf.mjs";
import { describe, expect, it } from "vitest";
import { textPage, writePdf } from "../../../journeys/support/pdf";
import { createPdfDocumentIndex } from "./documentIndex";
import { outlineListing, outlineWithRanges, type OutlineEntry } from "./outline";
import { pagePlainText } from "./text";

async function open(file: Buffer): Promise<PDFDocumentProxy> {
  return getDocument({ data: new Uint8Array(file), verbosity: 0 }).promise;
}

const lines = (page: number): string[] => [`Page ${page}`, "A line"];

describe("the index of a document", () => {
  it("reads text in page units, whatever the page's size and rotation", async () => {
    const index = createPdfDocumentIndex(
      await open(writePdf([textPage(lines(1)), textPage(lines(2), { rotate: 90, width: 400, height: 600 })])),
    );
    const upright = await index.pageText(1);
    expect(upright.lines.map((line) => Math.round(line.bottom))).toEqual([74, 88]);
    const turned = await index.pageText(2);
    expect([turned.width, turned.height]).toEqual([600, 400]);
    expect(pagePlainText(turned.items)).toBe("Page 2\nA line");
    index.dispose();
  });

  it("reads each page once, and again after a failure", async () => {
    const document = await open(writePdf([1, 2, 3].map((page) => textPage(lines(page)))));
    let readings = 0;
    let isBroken = true;
    // Counts the calls of `getPage` and lets page 2 fail on demand. Everything else is looked up
    // on the real document, so getters such as `numPages` run there and not on the proxy.
    const counted = new Proxy(document, {
      get(target, name) {
        if (name !== "getPage") return Reflect.get(target, name) as unknown;
        return (page: number) => {
          readings += 1;
          return isBroken && page === 2 ? Promise.reject(new Error("damaged")) : target.getPage(page);
        };
      },
    });
    const index = createPdfDocumentIndex(counted);
    // Both requests for page 1 share one promise, and `readAll` finds that page already under way:
    // three readings for three pages.
    await Promise.all([index.pageText(1), index.pageText(1), index.readAll()]);
    expect(readings).toBe(3);
    // Complete means that each page was tried, so the failure of page 2 does not prevent it.
    expect(index.isComplete()).toBe(true);
    expect([1, 2, 3].map((page) => index.knownText(page) !== undefined)).toEqual([true, false, true]);
    isBroken = false;
    // The failed reading was dropped from the index, so this call starts a new one instead of
    // repeating the old rejection.
    expect(pagePlainText((await index.pageText(2)).items)).toContain("Page 2");
  });

  it("flattens bookmarks, and lists the children of one that leads nowhere", async () => {
    const file = writePdf(
      [1, 2, 3].map((page) => textPage(lines(page))),
      {
        outline: [
          { title: "Lost", page: 99, children: [{ title: "  A   section ", page: 2 }] },
          { title: "Results", page: 3 },
        ],
        labels: "0 << /S /r >> 1 << /S /D >>",
      },
    );
    const index = createPdfDocumentIndex(await open(file));
    // "Lost" points past the three pages and is dropped, yet its child keeps level 1.
    expect(await index.outline()).toEqual([
      { title: "A section", level: 1, page: 2 },
      { title: "Results", level: 0, page: 3 },
    ]);
    // The label ranges start at page indexes 0 and 1: roman for the first page, then decimal
    // counting from 1 again.
    expect(await index.pageLabels()).toEqual(["i", "1", "2"]);
  });
});

describe("an outline", () => {
  const entry = (title: string, level: number, page: number): OutlineEntry => ({ title, level, page });

  it("covers pages up to the next entry of its level", () => {
    const outline = [
      entry("A", 0, 1),
      entry("A.1", 1, 1),
      entry("A.2", 1, 4),
      entry("B", 0, 4),
      entry("C", 0, 9),
    ];
    // A.2 starts on the same page as B, so its end, 4 - 1 = 3, is raised to 4. C has no successor
    // and runs to page 12.
    expect(outlineWithRanges(outline, 12).map(({ page, endPage }) => [page, endPage])).toEqual([
      [1, 3],
      [1, 3],
      [4, 4],
      [4, 8],
      [9, 12],
    ]);
  });

  it("is listed with its deepest levels left out until it is short enough", () => {
    const outline = [entry("A", 0, 1), entry("Deep", 2, 1), entry("Part", 1, 2), entry("B", 0, 5)];
    // Four entries exceed three lines, so level 2 goes. "Part" still ends at 4, the page before B.
    expect(outlineListing(outline, 8, ["i"], 3)).toBe(
      "A — pp. 1–4 (printed i)\n  Part — pp. 2–4\nB — pp. 5–8",
    );
    // Dropping levels 2 and 1 still leaves A and B, so the list is cut; the closing note comes on
    // top of the limit.
    expect(outlineListing(outline, 8, null, 1)).toBe(
      "A — pp. 1–4\n… and more entries (the outline was cut at 1 lines).",
    );
  });
});
