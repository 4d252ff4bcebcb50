import type { ReadPage } from "./readPage";
import type { TextAnswer, TextRequest } from "./textWorker";

/** Reads the text of a document beside the window, so that a whole book does not hold it up. */
export interface TextReader {
  /** Rejects when the page cannot be read. */
  read(page: number): Promise<ReadPage>;
  close(): void;
}

/** `files` is the folder of the engine's own files. The bytes are taken over. */
export function openTextReader(files: string, bytes: Promise<Uint8Array<ArrayBuffer>>): TextReader {
  const worker = new Worker(new URL("./textWorker.ts", import.meta.url), { type: "module" });
  const waiting = new Map<number, (text: ReadPage | null) => void>();
  let isOver = false;
  const send = (request: TextRequest, taken: Transferable[] = []): void => worker.postMessage(request, taken);
  const giveUp = (): void => {
    isOver = true;
    for (const settle of waiting.values()) settle(null);
    waiting.clear();
  };
  worker.addEventListener("message", ({ data: { page, text } }: MessageEvent<TextAnswer>) => {
    waiting.get(page)?.(text);
    waiting.delete(page);
  });
  worker.addEventListener("error", giveUp);
  const ready = bytes.then((given) => send({ files, bytes: given }, [given.buffer])).catch(giveUp);
  return {
    async read(page) {
      await ready;
      const text = await new Promise<ReadPage | null>((resolve) => {
        if (isOver) return resolve(null);
        waiting.set(page, resolve);
        send({ page });
      });
      if (!text) throw new Error(`Page ${page} could not be read.`);
      return text;
    },
    close() {
      worker.terminate();
      giveUp();
    },
  };
}
