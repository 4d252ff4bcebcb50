import type { PDFDocumentProxy } from "pdfjs-dist";
import { searchableText } from "./searchableText";
import { mappingOf, textItemsFromContent, type TextItem } from "./text";

/**
 * The text of one page as it was read. A book has some hundred thousand items: packed like this they reach
 * the window in a fraction of the time, and most are never looked at one by one.
 */
export interface ReadPage {
  searchable: string;
  texts: string[];
  /** For each text the numbers of its item, in the order that `unpackItems` reads. */
  numbers: Float32Array;
  width: number;
  height: number;
}

const NUMBERS = 6;

export async function readPage(document: PDFDocumentProxy, number: number): Promise<ReadPage> {
  const page = await document.getPage(number);
  const viewport = page.getViewport({ scale: 1 });
  const { items: content } = await page.getTextContent();
  const runs = content.filter((item) => "str" in item);
  const items = textItemsFromContent(runs, mappingOf(viewport));
  const numbers = new Float32Array(items.length * NUMBERS);
  items.forEach(({ x0, x1, top, bottom, size, hasEOL }, index) =>
    numbers.set([x0, x1, top, bottom, size, hasEOL ? 1 : 0], index * NUMBERS),
  );
  const texts = items.map((item) => item.str);
  const { width, height } = viewport;
  return { searchable: searchableText(items), texts, numbers, width, height };
}

export function unpackItems({ texts, numbers }: ReadPage): TextItem[] {
  return texts.map((str, index) => {
    const [x0, x1, top, bottom, size, hasEOL] = numbers.subarray(index * NUMBERS) as unknown as number[];
    return { str, x0: x0!, x1: x1!, top: top!, bottom: bottom!, size: size!, hasEOL: hasEOL === 1 };
  });
}
