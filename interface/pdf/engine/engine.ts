import { getDocument, GlobalWorkerOptions, PDFWorker, type PDFDocumentProxy } from "pdfjs-dist";
import { engineParameters, engineWorkerAddress } from "./parameters";

/** The address of the engine's own files. */
export const engineFiles = new URL("pdf-engine/", document.baseURI).href;

GlobalWorkerOptions.workerSrc = engineWorkerAddress(engineFiles);

/** The worker for the next document: it starts while the document's bytes are still on their way. */
let waiting: Worker | null = null;

/**
 * The engine would start its workers itself. But once one of them did not load, because the host was away
 * just then, it never starts another, and reads every later document in the window's own thread.
 */
export function prepareWorker(): void {
  if (waiting) return;
  const worker = new Worker(GlobalWorkerOptions.workerSrc, { type: "module" });
  waiting = worker;
  worker.addEventListener("error", () => {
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
  const thread = waiting!;
  waiting = null;
  const hasFailed = new Promise<never>((_resolve, reject) => {
    thread.addEventListener("error", () => reject(new Error("The PDF could not be read. Open it again.")));
  });
  const worker = new PDFWorker({ port: thread as unknown as null });
  const task = getDocument({ data: bytes, worker, ...engineParameters(engineFiles) });
  const close = (): void => {
    const end = (): void => {
      worker.destroy();
      thread.terminate();
    };
    // A document that is closed while it works answers with a failure.
    task.destroy().then(end, end);
  };
  try {
    return { document: await Promise.race([task.promise, hasFailed]), file, close };
  } catch (error) {
    close();
    throw error;
  }
}
