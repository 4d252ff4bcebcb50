import { useEffect, useMemo, useRef, useState } from "react";
import { messageOf } from "../../shared/bridge/bridge";
import { createPdfDocumentIndex, type PdfDocumentIndex } from "../document/documentIndex";
import type { PageLabels } from "../document/pageLabels";
import { openTextReader, type TextReader } from "../document/textReader";
import { engineFiles, type OpenPdf } from "../engine/engine";
import { openPdfAt } from "../engine/source";
import type { Place } from "../pages/column";
import { DocumentPages } from "../pages/DocumentPages";
import type { ReadingView } from "./ReadingView";

/** Below this a document's own worker reads the text; another one would only cost memory. */
const OWN_READERS_FROM = 40;
/** Each reader holds the whole file while it works. */
const READERS = Math.min(4, Math.ceil(navigator.hardwareConcurrency / 2));
const LARGE_FILE = 60_000_000;
/** Stands in for a first page that cannot be read; the others are measured soon. */
const LETTER = { width: 612, height: 792 };

interface Session {
  pdf: OpenPdf;
  pages: DocumentPages;
  index: PdfDocumentIndex;
  path: string;
}

export interface PdfState {
  index: PdfDocumentIndex | null;
  labels: PageLabels;
  isLoading: boolean;
  /** Why nothing can be shown, or why older pages still are. */
  error: string;
}

/**
 * Keeps the document at `filePath` open in the view. A new `reloadKey` reads it again: the old pages stay
 * until the new ones are drawn at the same place, or for good when the new file cannot be read.
 */
export function usePdf(
  view: ReadingView,
  filePath: string | null | undefined,
  reloadKey: unknown,
  initialPage: number | null | undefined,
): PdfState & { readBytes(): Promise<Uint8Array | null>; setError(error: string): void } {
  const [state, setState] = useState<PdfState>({ index: null, labels: null, isLoading: false, error: "" });
  const session = useRef<Session | null>(null);
  const request = useMemo(() => ({ path: filePath, reloadKey }), [filePath, reloadKey]);
  const firstPage = useRef(initialPage);
  useEffect(() => {
    firstPage.current = initialPage;
  });

  useEffect(() => {
    const { path } = request;
    let isCancelled = false;
    const change = (part: Partial<PdfState>): void => {
      if (!isCancelled) setState((before) => ({ ...before, ...part }));
    };
    const before = session.current;
    if (before && before.path !== path) {
      session.current = null;
      view.clear();
      close(before);
    }
    const isReload = session.current !== null;
    if (!isReload) change({ index: null, labels: null, isLoading: Boolean(path), error: "" });

    async function open(path: string): Promise<void> {
      const pdf = await openPdfAt(path, () => isCancelled);
      if (isCancelled) return pdf.close();
      const next = await sessionOf(pdf, path, view);
      if (isReload) {
        await next.pages.measure();
        const place = view.place();
        if (place) await drawAt(next.pages, place, view);
      }
      if (isCancelled) return close(next);
      const old = session.current;
      const page = firstPage.current ?? 1;
      const place = old ? view.place() : page > 1 ? { page, frac: 0 } : null;
      session.current = next;
      view.show(pdf.document, next.pages, place && withinPages(place, next.pages));
      if (old) close(old);
      change({ index: next.index, error: "" });
      void next.index.pageLabels().then((labels) => change({ labels }));
      await next.pages.whenDrawn(allPages(next.pages), "some");
      change({ isLoading: false });
      void next.index.readAll();
      if (!isReload) await next.pages.measure();
    }

    if (path) {
      open(path).catch((error: unknown) => {
        if (isCancelled) return;
        console.error("[PdfViewer] Failed to render PDF:", error);
        const reason = messageOf(error) || "Could not open this PDF.";
        change({
          isLoading: false,
          error: isReload ? `${reason} The pages shown are from before it changed.` : reason,
        });
      });
    }
    return () => {
      isCancelled = true;
    };
  }, [view, request]);

  useEffect(
    () => () => {
      if (session.current) close(session.current);
      session.current = null;
      view.clear();
    },
    [view],
  );

  useEffect(() => {
    if (initialPage) view.goToPage(initialPage);
  }, [view, initialPage]);

  return {
    ...state,
    readBytes: async () => (await session.current?.pdf.document.getData()) ?? null,
    setError: (error) => setState((before) => ({ ...before, error })),
  };
}

async function sessionOf(pdf: OpenPdf, path: string, view: ReadingView): Promise<Session> {
  const { document } = pdf;
  const first = await document.getPage(1).then(
    (page) => page.getViewport({ scale: 1 }),
    () => LETTER,
  );
  const pages = new DocumentPages(document, first, view.getState().zoom, {
    onMeasured: (apply) => (pages.element.isConnected ? view.keepPlace(apply) : apply()),
    onFollow: (destination) => void view.follow(destination),
  });
  const readers = document.numPages < OWN_READERS_FROM ? 0 : pdf.size > LARGE_FILE ? 1 : READERS;
  const openReaders = (): TextReader[] =>
    Array.from({ length: readers }, () =>
      openTextReader(engineFiles, document.getData() as Promise<Uint8Array<ArrayBuffer>>),
    );
  const index = createPdfDocumentIndex(document, openReaders);
  return { pdf, pages, index, path };
}

/** Draws what a document will show at a place, before it is shown. */
async function drawAt(pages: DocumentPages, place: Place, view: ReadingView): Promise<void> {
  pages.setZoom(view.getState().zoom);
  const reading = view.readingAt(pages, withinPages(place, pages));
  pages.look(reading, false);
  const inView = Array.from(
    { length: reading.last - reading.first + 1 },
    (_none, step) => reading.first + step,
  );
  await pages.whenDrawn(inView, "every");
}

function allPages({ entries }: DocumentPages): number[] {
  return entries.map((entry) => entry.pageNum);
}

function withinPages(place: Place, { entries }: DocumentPages): Place {
  return place.page <= entries.length ? place : { ...place, page: entries.length, frac: 0 };
}

function close({ pdf, pages, index }: Session): void {
  index.dispose();
  pages.close();
  pdf.close();
}
