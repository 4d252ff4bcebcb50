import type { PDFDocumentProxy } from "pdfjs-dist";
import { readOutline, type OutlineEntry } from "./outline";
import type { PageLabels } from "./pageLabels";
import { readPage, unpackItems, type ReadPage } from "./readPage";
import { groupTextLines, type TextItem, type TextLine } from "./text";

export interface PageText {
  /** In the engine's order, one for each element of the text layer. */
  items: TextItem[];
  lines: TextLine[];
  /** See `searchableText`. */
  searchable: string;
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

/** Reads the text of a document beside the window, so that a whole book does not hold it up. */
export interface TextReader {
  /** Rejects when the page cannot be read. */
  read(page: number): Promise<ReadPage>;
  close(): void;
}

export function closeTextReaders(readers: TextReader[]): void {
  for (const reader of readers) reader.close();
}

/** So many pages are on their way to a reader, so that it never waits for the window. */
const AT_ONCE = 16;
/** The document's own worker has pages to draw in between. */
const AT_ONCE_HERE = 2;

/** `readers` are readers of the same document, which help the document's own worker with `readAll`. */
export function createPdfDocumentIndex(
  document: PDFDocumentProxy,
  readers: Promise<TextReader[]> = Promise.resolve([]),
): PdfDocumentIndex {
  const readings = new Map<number, Promise<PageText>>();
  const known = new Map<number, PageText>();
  const stop = new AbortController();
  const isDisposed = (): boolean => stop.signal.aborted;
  let all: Promise<void> | null = null;
  let isComplete = false;
  let outline: Promise<OutlineEntry[]> | null = null;
  let labels: Promise<PageLabels> | null = null;

  const readHere = (page: number): Promise<ReadPage> => readPage(document, page);

  function pageText(page: number, read = readHere): Promise<PageText> {
    const reading = readings.get(page);
    if (reading) return reading;
    const started = read(page).then(textOf);
    readings.set(page, started);
    started.then(
      (text) => !isDisposed() && known.set(page, text),
      () => readings.delete(page),
    );
    return started;
  }

  async function readEverything(): Promise<void> {
    let next = 1;
    const lane = async (read: (page: number) => Promise<ReadPage>): Promise<void> => {
      while (next <= document.numPages && !isDisposed()) await pageText(next++, read).catch(() => undefined);
    };
    const others = await readers;
    const lanes = others.flatMap((reader) => Array.from({ length: AT_ONCE }, () => lane(reader.read)));
    lanes.push(...Array.from({ length: AT_ONCE_HERE }, () => lane(readHere)));
    await Promise.all(lanes);
    closeTextReaders(others);
    isComplete = !isDisposed();
  }

  return {
    pageText: (page) => pageText(page),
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
      void readers.then(closeTextReaders);
      readings.clear();
      known.clear();
    },
  };
}

/** Most pages are only searched, which needs neither items nor lines. */
function textOf(page: ReadPage): PageText {
  let items: TextItem[] | null = null;
  let lines: TextLine[] | null = null;
  return {
    searchable: page.searchable,
    width: page.width,
    height: page.height,
    get items() {
      return (items ??= unpackItems(page));
    },
    get lines() {
      return (lines ??= groupTextLines(this.items));
    },
  };
}
