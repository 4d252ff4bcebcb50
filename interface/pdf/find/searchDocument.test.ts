/*
 * Runs `searchDocument` over pages made from plain strings and looks at the last state it
 * published. `search` supplies an index that answers from an array, where null makes the page's
 * text reject. The tests cover which hit becomes current, pages that fail, and documents without
 * text.
 */
import { expect, it } from "vitest";
import type { PageText } from "../document/documentIndex";
import type { PdfFindMatch } from "./matchFindQuery";
import { searchDocument } from "./searchDocument";

function textOf(str: string): PageText {
  const item = { str, hasEOL: false, x0: 0, x1: 0, top: 0, bottom: 0, size: 10 };
  return { items: [item], lines: [], searchable: str, width: 1, height: 1 };
}

async function search(texts: (string | null)[], query: string, from: number) {
  const published: { hits: PdfFindMatch[]; current: number }[] = [];
  const hasText = await searchDocument({
    index: {
      // With nothing known beforehand, the search has to await `pageText`, the path that can
      // reject.
      knownText: () => undefined,
      pageText: async (page) => {
        const text = texts[page - 1];
        if (text === null || text === undefined) throw new Error("damaged");
        return textOf(text);
      },
    },
    pageCount: texts.length,
    query,
    from,
    publish: (hits, current) => published.push({ hits, current }),
    isCancelled: () => false,
  });
  const last = published.at(-1)!;
  return { hasText, steps: published.length, pages: last.hits.map((hit) => hit.page), current: last.current };
}

const book = Array.from({ length: 60 }, (_none, index) =>
  [3, 10, 45].includes(index + 1) ? "the word" : "text",
);

it("goes to the first hit from the page being read on, else to the first of all", async () => {
  // Publishing happens after pages 25, 50 and 60. At 25 the hits are on pages 3 and 10, both
  // before 40, so `current` stays -1 until page 50 brings index 2.
  expect(await search(book, "word", 40)).toEqual({ hasText: true, steps: 3, pages: [3, 10, 45], current: 2 });
  // No hit lies at or after page 50, so the last page falls back to index 0.
  expect(await search(book, "word", 50)).toMatchObject({ current: 0 });
  expect(await search(book, "nowhere", 1)).toMatchObject({ pages: [], current: -1 });
});

it("leaves out a page that cannot be read, and tells a scan from a text", async () => {
  expect(await search(["word", null, "word"], "word", 1)).toMatchObject({ pages: [1, 3], hasText: true });
  expect(await search(["", ""], "word", 1)).toMatchObject({ hasText: false });
});
