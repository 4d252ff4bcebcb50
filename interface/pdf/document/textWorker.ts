import type { PDFDocumentProxy } from "pdfjs-dist";
import { bytesAt } from "../../shared/bridge/localFile";
import { openInThisThread } from "../engine/singleThread";
import { readPage, type ReadPage } from "./readPage";

/**
 * Reads pages of a document for the window, which gets only what it keeps: the engine's own answers are
 * many times larger, and unpacking those of a whole book would hold up scrolling.
 */

export type TextRequest = { files: string; address: string } | { page: number };
export type TextAnswer = { page: number; text: ReadPage | null };

let document: Promise<PDFDocumentProxy> | null = null;

addEventListener("message", ({ data: request }: MessageEvent<TextRequest>) => {
  if ("address" in request) document = open(request.files, request.address);
  else void answer(request.page);
});

async function open(files: string, address: string): Promise<PDFDocumentProxy> {
  return openInThisThread(files, await bytesAt(address));
}

async function answer(page: number): Promise<void> {
  const text = await document?.then((opened) => readPage(opened, page)).catch(() => null);
  postMessage({ page, text: text ?? null } satisfies TextAnswer);
}
