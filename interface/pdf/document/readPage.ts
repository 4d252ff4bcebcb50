import type { PDFDocumentProxy } from "pdfjs-dist";
import { mappingOf, textItemsFromContent, type TextItem } from "./text";

/** The text of one page as it was read. */
export interface ReadPage {
  items: TextItem[];
  width: number;
  height: number;
}

export async function readPage(document: PDFDocumentProxy, number: number): Promise<ReadPage> {
  const page = await document.getPage(number);
  const viewport = page.getViewport({ scale: 1 });
  const { items: content } = await page.getTextContent();
  const runs = content.filter((item) => "str" in item);
  return {
    items: textItemsFromContent(runs, mappingOf(viewport)),
    width: viewport.width,
    height: viewport.height,
  };
}
