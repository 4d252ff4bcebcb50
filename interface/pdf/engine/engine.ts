import { getDocument, GlobalWorkerOptions, PDFWorker, type PDFDocumentProxy } from "pdfjs-dist";

/** What the build copies there from the engine's package. */
const filesAddress = new URL("pdf-engine/", document.baseURI).href;
GlobalWorkerOptions.workerSrc = `${filesAddress}pdf.worker.min.mjs`;

/** The worker for the next document: it starts while the document's bytes are still on their way. */
let waiting: PDFWorker | null = null;

export function prepareWorker(): void {
  waiting ??= new PDFWorker();
}

export interface OpenPdf {
  document: PDFDocumentProxy;
  /** Ends the document and its worker. */
  close(): void;
}

/** Opens a document in a worker of its own, which takes the bytes over. */
export async function openPdf(bytes: Uint8Array<ArrayBuffer>): Promise<OpenPdf> {
  prepareWorker();
  const worker = waiting!;
  waiting = null;
  const task = getDocument({
    data: bytes,
    worker,
    cMapUrl: `${filesAddress}cmaps/`,
    standardFontDataUrl: `${filesAddress}standard_fonts/`,
    wasmUrl: `${filesAddress}wasm/`,
    iccUrl: `${filesAddress}iccs/`,
    isEvalSupported: false,
  });
  const close = (): void => {
    // The engine's own answer to a document that is closed while it works.
    task.destroy().then(
      () => worker.destroy(),
      () => worker.destroy(),
    );
  };
  try {
    return { document: await task.promise, close };
  } catch (error) {
    close();
    throw error;
  }
}
