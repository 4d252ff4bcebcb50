import type { PDFDocumentProxy } from "pdfjs-dist";
import { engineParameters, engineWorkerAddress } from "../engine/parameters";
import { readPage, type ReadPage } from "./readPage";

/**
 * Reads pages of a document for the window, which gets only what it keeps: the engine's own answers are
 * many times larger, and unpacking those of a whole book would hold up scrolling.
 */

export type TextRequest = { files: string; bytes: Uint8Array<ArrayBuffer> } | { page: number };
export type TextAnswer = { page: number; text: ReadPage | null };

let document: Promise<PDFDocumentProxy> | null = null;

addEventListener("message", ({ data: request }: MessageEvent<TextRequest>) => {
  if ("bytes" in request) document = open(request.files, request.bytes);
  else void answer(request.page);
});

async function open(files: string, bytes: Uint8Array<ArrayBuffer>): Promise<PDFDocumentProxy> {
  // Both halves of the engine load at the same time.
  const port = new Worker(engineWorkerAddress(files), { type: "module" });
  const { getDocument, PDFWorker } = await import("pdfjs-dist");
  const worker = new PDFWorker({ port: port as unknown as null });
  return getDocument({ data: bytes, worker, ...engineParameters(files) }).promise;
}

async function answer(page: number): Promise<void> {
  const text = await document?.then((opened) => readPage(opened, page)).catch(() => null);
  postMessage({ page, text: text ?? null } satisfies TextAnswer);
}
