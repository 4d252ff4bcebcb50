import { getDocument, GlobalWorkerOptions, PDFWorker, type PDFDocumentProxy } from "pdfjs-dist";
import { engineParameters, engineWorkerAddress } from "./parameters";

/** The address of the engine's own files. */
export const engineFiles = new URL("pdf-engine/", document.baseURI).href;

GlobalWorkerOptions.workerSrc = engineWorkerAddress(engineFiles);

/** The worker for the next document: it starts while the document's bytes are still on their way. */
let waiting: PDFWorker | null = null;

export function prepareWorker(): void {
  if (waiting) return;
  const worker = new PDFWorker();
  waiting = worker;
  // The host may be away just then. Whoever has taken the worker by now hears of it too.
  worker.promise.catch(() => {
    if (waiting === worker) waiting = null;
  });
}

export interface OpenPdf {
  document: PDFDocumentProxy;
  /** The file on this computer that it was read from. */
  file: string;
  /** Ends the document and its worker. */
  close(): void;
}

/** Opens a document in a worker of its own, which takes the bytes over. */
export async function openPdf(bytes: Uint8Array<ArrayBuffer>, file: string): Promise<OpenPdf> {
  prepareWorker();
  const worker = waiting!;
  waiting = null;
  const task = getDocument({ data: bytes, worker, ...engineParameters(engineFiles) });
  const close = (): void => {
    // A document that is closed while it works answers with a failure.
    task.destroy().then(
      () => worker.destroy(),
      () => worker.destroy(),
    );
  };
  try {
    return { document: await task.promise, file, close };
  } catch (error) {
    close();
    throw error;
  }
}
