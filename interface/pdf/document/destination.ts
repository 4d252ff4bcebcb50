import type { PDFDocumentProxy } from "pdfjs-dist";

/** Where a link or a bookmark leads: a name that the document knows, or the place itself. */
export type Destination = string | unknown[] | null | undefined;

/** The place that a destination stands for, or null. */
async function resolveDestination(
  document: PDFDocumentProxy,
  destination: Destination,
): Promise<unknown[] | null> {
  const place = typeof destination === "string" ? await document.getDestination(destination) : destination;
  return Array.isArray(place) && place.length > 0 ? place : null;
}

/** The page, from 1, that a destination leads to, or null. */
export async function pageOfDestination(
  document: PDFDocumentProxy,
  destination: Destination,
): Promise<number | null> {
  const place = await resolveDestination(document, destination);
  if (!place) return null;
  const target = place[0] as number | Parameters<PDFDocumentProxy["getPageIndex"]>[0];
  const index = typeof target === "number" ? target : await document.getPageIndex(target);
  return Number.isInteger(index) && index >= 0 && index < document.numPages ? index + 1 : null;
}

/** The page, from 1, and how far down it, in page units, a destination leads; null when it leads nowhere. */
export async function spotOfDestination(
  document: PDFDocumentProxy,
  destination: Destination,
): Promise<{ page: number; offset: number } | null> {
  const place = await resolveDestination(document, destination);
  const page = place && (await pageOfDestination(document, place));
  return place && page ? { page, offset: await heightOnPage(document, place, page) } : null;
}

/** 0 when the destination does not say. */
async function heightOnPage(document: PDFDocumentProxy, place: unknown[], page: number): Promise<number> {
  const [, kind, left, top] = place;
  if ((kind as { name?: string } | undefined)?.name !== "XYZ" || typeof top !== "number") return 0;
  const viewport = (await document.getPage(page)).getViewport({ scale: 1 });
  const [, y] = viewport.convertToViewportPoint(typeof left === "number" ? left : 0, top) as number[];
  return Math.min(viewport.height, Math.max(0, y ?? 0));
}
