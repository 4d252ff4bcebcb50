/*
 * Opens the PDF at a path, hands it to the `ReadingView` and keeps index, labels, loading and
 * error as React state. The open session lives in a ref, where the next run of the effect finds
 * it: for another path it is closed at once, for the same path it stays until its successor is
 * drawn. Each run has its own `isCancelled`, so a run that was overtaken sets no state and does
 * not show its document.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { messageOf } from "../../shared/bridge/bridge";
import { closeTextReaders, type PdfDocumentIndex } from "../document/documentIndex";
import type { PageLabels } from "../document/pageLabels";
import { openTextReaders } from "../document/textReader";
import { isWebAddress, openPdfAt } from "../engine/source";
import { prepareNextDocument } from "./nextDocument";
import type { ReadingView } from "./ReadingView";
import { closeSession, drawAhead, openSession, placeWithin, type Session } from "./session";

interface PdfState {
  index: PdfDocumentIndex | null;
  labels: PageLabels;
  isLoading: boolean;
  /** Why nothing can be shown, or why older pages still are. */
  error: string;
}

interface OpenDocument extends PdfState {
  readBytes(): Promise<Uint8Array | null>;
  setError(error: string): void;
}

const NOTHING: PdfState = { index: null, labels: null, isLoading: false, error: "" };

/**
 * Keeps the document at `filePath` open in the view. A new `reloadKey` reads it again: the old pages stay
 * until the new ones are drawn at the same place, or for good when the new file cannot be read.
 */
export function usePdf(
  view: ReadingView,
  filePath: string | null | undefined,
  reloadKey: unknown,
  initialPage: number | null | undefined,
): OpenDocument {
  const [state, setState] = useState(NOTHING);
  const session = useRef<Session | null>(null);
  // A new object for each change of path or `reloadKey`. The effect below depends on it, and so
  // runs again for a key that it never reads.
  const request = useMemo(() => ({ path: filePath, reloadKey }), [filePath, reloadKey]);
  const firstPage = useRef(initialPage);
  // Runs after every render and before the opening effect, which can so read the latest page
  // without depending on it. As a dependency, a new page would open the file again.
  useEffect(() => {
    firstPage.current = initialPage;
  });

  useEffect(() => {
    const { path } = request;
    let isCancelled = false;
    const change = (part: Partial<PdfState>): void => {
      if (!isCancelled) setState((before) => ({ ...before, ...part }));
    };
    if (session.current && session.current.path !== path) {
      view.clear();
      closeSession(session.current);
      session.current = null;
    }
    const old = session.current;
    // On a reload the state stays, so no loading cover hides the old pages.
    if (!old) change({ ...NOTHING, isLoading: Boolean(path) });

    async function open(path: string): Promise<void> {
      // The text is read while the document opens, unless the file may still be half written.
      let early = old || isWebAddress(path) ? null : openTextReaders(path);
      // Closes readers that no session has taken over. With `early` back at null, the session gets
      // readers made from `pdf.file` instead.
      const giveUp = (): void => {
        void early?.then(closeTextReaders);
        early = null;
      };
      const pdf = await openPdfAt(path, () => isCancelled, giveUp).catch((error: unknown) => {
        giveUp();
        throw error;
      });
      const next = await openSession(path, pdf, early ?? openTextReaders(pdf.file), view);
      if (old) await drawAhead(next, view);
      // The path or key may have changed, or the component gone, during the waits above. The new
      // session is in no ref yet, so it has to be closed here.
      if (isCancelled) return closeSession(next);

      // The place is asked for after the drawing, so a scroll made meanwhile counts.
      const place = old ? view.place() : firstPage.current ? { page: firstPage.current, frac: 0 } : null;
      session.current = next;
      view.show(pdf.document, next.pages, place && placeWithin(next.pages, place));
      // Only now, because until `show` has swapped the elements the old pages are still on the
      // screen.
      if (old) closeSession(old);
      change({ index: next.index, error: "" });
      void next.index.pageLabels().then((labels) => change({ labels }));
      // Started before the wait for the first drawn page, and awaited further down.
      const reading = next.index.readAll();
      await next.pages.whenAnyDrawn();
      change({ isLoading: false });
      if (old) return;
      // Both at once would hold up the first search.
      await reading;
      await next.pages.measure();
      prepareNextDocument();
    }

    if (path) {
      open(path).catch((error: unknown) => {
        if (isCancelled) return;
        console.error("[PdfViewer] Failed to render PDF:", error);
        const reason = messageOf(error) || "Could not open this PDF.";
        change({
          isLoading: false,
          error: old ? `${reason} The pages shown are from before it changed.` : reason,
        });
      });
    }
    // Only sets the flag: the session stays in its ref for the next run to compare paths.
    return () => {
      isCancelled = true;
    };
  }, [view, request]);

  // Closes the session on unmount. The cleanup above has run by then, so an opening still under
  // way cannot put a new session in the ref.
  useEffect(
    () => () => {
      if (session.current) closeSession(session.current);
      session.current = null;
      view.clear();
    },
    [view],
  );

  useEffect(() => {
    // Does nothing while no document is open; the first page is then set by `open`.
    if (initialPage) view.goToPage(initialPage);
  }, [view, initialPage]);

  return {
    ...state,
    readBytes: async () => (await session.current?.pdf.document.getData()) ?? null,
    setError: (error) => setState((before) => ({ ...before, error })),
  };
}
