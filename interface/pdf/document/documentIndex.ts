import type { PDFDocumentProxy } from "pdfjs-dist";
import { readOutline, type OutlineEntry } from "./outline";
import type { PageLabels } from "./pageLabels";
import { groupTextLines, mappingOf, textItemsFromContent, type TextItem, type TextLine } from "./text";

export interface PageText {
  /** In the engine's order, one for each element of the text layer. */
  items: TextItem[];
  lines: TextLine[];
  width: number;
  height: number;
}

/** The one place where a document's text and structure are read; each page once. */
export interface PdfDocumentIndex {
  /** Rejects when the page cannot be read; the next call tries again. */
  pageText(page: number): Promise<PageText>;
  /** A page that has been read already. */
  knownText(page: number): PageText | undefined;
  /** Reads every page that has not been read yet. Never fails. */
  readAll(): Promise<void>;
  /** Whether every page has been tried. */
  isComplete(): boolean;
  outline(): Promise<OutlineEntry[]>;
  pageLabels(): Promise<PageLabels>;
  dispose(): void;
}

/** A second reader of the same document, for work that must not hold up the drawing of pages. */
export interface TextReader {
  document: PDFDocumentProxy;
  close(): void;
}

/** So many pages are on their way at a time: the worker never waits for this thread. */
const AT_ONCE = 8;

export function createPdfDocumentIndex(
  document: PDFDocumentProxy,
  openReader?: () => Promise<TextReader>,
): PdfDocumentIndex {
  const readings = new Map<number, Promise<PageText>>();
  const known = new Map<number, PageText>();
  let source = document;
  let all: Promise<void> | null = null;
  let isComplete = false;
  const stop = new AbortController();
  const isDisposed = (): boolean => stop.signal.aborted;
  let outline: Promise<OutlineEntry[]> | null = null;
  let labels: Promise<PageLabels> | null = null;

  function pageText(page: number): Promise<PageText> {
    const reading = readings.get(page);
    if (reading) return reading;
    const started = readPage(source, page);
    readings.set(page, started);
    started.then(
      (text) => !isDisposed() && known.set(page, text),
      () => readings.delete(page),
    );
    return started;
  }

  async function readEverything(): Promise<void> {
    const reader = await openReader?.().catch(() => undefined);
    if (reader) source = reader.document;
    let next = 1;
    const lane = async (): Promise<void> => {
      while (next <= document.numPages && !isDisposed()) await pageText(next++).catch(() => undefined);
    };
    await Promise.all(Array.from({ length: AT_ONCE }, lane));
    source = document;
    reader?.close();
    isComplete = !isDisposed();
  }

  return {
    pageText,
    knownText: (page) => known.get(page),
    readAll: () => (all ??= readEverything()),
    isComplete: () => isComplete,
    outline: () => (outline ??= readOutline(document, isDisposed)),
    pageLabels: () =>
      (labels ??= document.getPageLabels().then(
        (list) => list?.map((label) => String(label ?? "")) ?? null,
        () => null,
      )),
    dispose() {
      stop.abort();
      readings.clear();
      known.clear();
    },
  };
}

async function readPage(document: PDFDocumentProxy, number: number): Promise<PageText> {
  const page = await document.getPage(number);
  const viewport = page.getViewport({ scale: 1 });
  const { items: content } = await page.getTextContent();
  const runs = content.filter((item) => "str" in item);
  const items = textItemsFromContent(runs, mappingOf(viewport));
  let lines: TextLine[] | null = null;
  return {
    items,
    // Most pages are only searched, which needs no lines.
    get lines() {
      return (lines ??= groupTextLines(items));
    },
    width: viewport.width,
    height: viewport.height,
  };
}
