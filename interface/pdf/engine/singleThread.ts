import { getDocument, PDFWorker, type PDFDocumentProxy } from "pdfjs-dist";
import { WorkerMessageHandler } from "pdfjs-dist/build/pdf.worker.min.mjs";
import { engineParameters } from "./parameters";

/**
 * Opens a document in the thread that asks, for reading many pages in a worker. The engine's two halves
 * talk in messages; handed over without copying, those of a whole book take half the time.
 */
export function openInThisThread(files: string, bytes: Uint8Array<ArrayBuffer>): Promise<PDFDocumentProxy> {
  const [asking, answering] = [new HandOver(), new HandOver()];
  asking.other = answering;
  answering.other = asking;
  WorkerMessageHandler.initializeFromPort(answering);
  const worker = new PDFWorker({ port: asking as unknown as null });
  return getDocument({ data: bytes, worker, ...engineParameters(files) }).promise;
}

type Listener = (event: { data: object }) => void;

/** One end of a message channel that stays within its thread, and spares what the browser's own costs. */
class HandOver {
  other: HandOver | null = null;
  private readonly listeners = new Set<Listener>();

  addEventListener(_message: string, listener: Listener): void {
    this.listeners.add(listener);
  }

  postMessage(message: { chunk?: object }): void {
    // The engine empties a chunk after sending it, and fills it again.
    const data = message.chunk ? { ...message, chunk: { ...message.chunk } } : message;
    void Promise.resolve().then(() => {
      for (const listener of this.other?.listeners ?? []) listener({ data });
    });
  }
}
