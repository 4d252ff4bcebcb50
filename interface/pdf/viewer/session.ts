import { createPdfDocumentIndex, type PdfDocumentIndex, type TextReader } from "../document/documentIndex";
import type { OpenPdf } from "../engine/engine";
import type { Place } from "../pages/column";
import { DocumentPages } from "../pages/DocumentPages";
import type { ReadingView } from "./ReadingView";

/** Stands in for a first page that cannot be read; the others are measured soon. */
const LETTER = { width: 612, height: 792 };

/** One version of a document with everything that belongs to it. */
export interface Session {
  path: string;
  pdf: OpenPdf;
  pages: DocumentPages;
  index: PdfDocumentIndex;
}

/** The session takes the readers over. */
export async function openSession(
  path: string,
  pdf: OpenPdf,
  readers: Promise<TextReader[]>,
  view: ReadingView,
): Promise<Session> {
  const { document } = pdf;
  const first = await document.getPage(1).then(
    (page) => page.getViewport({ scale: 1 }),
    () => LETTER,
  );
  const pages = new DocumentPages(document, first, view.getState().zoom, {
    onMeasured: (apply) => (pages.element.isConnected ? view.keepPlace(apply) : apply()),
    onFollow: (destination) => void view.follow(destination),
  });
  return { path, pdf, pages, index: createPdfDocumentIndex(document, readers) };
}

/** Draws what a new version will show in the view, before it is shown. */
export async function drawAhead({ pages }: Session, view: ReadingView): Promise<void> {
  await pages.measure();
  const place = view.place();
  if (!place) return;
  pages.setZoom(view.getState().zoom);
  const reading = view.readingAt(pages, placeWithin(pages, place));
  pages.look(reading, false);
  await pages.whenDrawn(reading.first, reading.last);
}

/** The same place, or the last page when the document has become shorter. */
export function placeWithin({ entries }: DocumentPages, place: Place): Place {
  return place.page <= entries.length ? place : { ...place, page: entries.length, frac: 0 };
}

export function closeSession({ pdf, pages, index }: Session): void {
  index.dispose();
  pages.close();
  pdf.close();
}
