import { getDocument, PDFWorker, type PDFDocumentProxy } from "pdfjs-dist";
import { engineParameters, engineWorkerAddress } from "./parameters";

interface EngineWorkerModule {
  WorkerMessageHandler: { initializeFromPort(port: EventTarget): void };
}

/**
 * Opens a document in the thread that asks, for reading many pages in a worker. The engine's two halves
 * talk in messages; handed over without copying, those of a whole book take half the time.
 */
export async function openInThisThread(
  files: string,
  bytes: Uint8Array<ArrayBuffer>,
): Promise<PDFDocumentProxy> {
  const address = engineWorkerAddress(files);
  const engine = (await import(/* @vite-ignore */ address)) as EngineWorkerModule;
  const [asking, answering] = [new HandOver(), new HandOver()];
  asking.other = answering;
  answering.other = asking;
  engine.WorkerMessageHandler.initializeFromPort(answering);
  const worker = new PDFWorker({ port: asking as unknown as null });
  return getDocument({ data: bytes, worker, ...engineParameters(files) }).promise;
}

/** One end of a message channel that stays within its thread. */
class HandOver extends EventTarget {
  other: HandOver | null = null;

  postMessage(message: { chunk?: object }): void {
    // The engine empties a chunk after sending it, and fills it again.
    const data = message.chunk ? { ...message, chunk: { ...message.chunk } } : message;
    queueMicrotask(() => this.other?.dispatchEvent(new MessageEvent("message", { data })));
  }
}
