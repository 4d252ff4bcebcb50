import { bridge } from "../../shared/bridge/bridge";
import { engineFiles } from "../engine/engine";
import type { TextReader } from "./documentIndex";
import type { ReadPage } from "./readPage";
import type { TextAnswer, TextRequest } from "./textWorker";

/** The worker of a smaller document reads its text too: others would only cost memory. */
const SMALL_FILE = 300_000;
/** Each reader holds the whole file while it works. */
const LARGE_FILE = 60_000_000;
/** More of them get in each other's way, and in that of the first page. */
const READERS = Math.min(2, Math.ceil(navigator.hardwareConcurrency / 2));

/** Workers that have loaded the engine and wait for a document. */
const ready: Worker[] = [];

/** Spares the next document the start of its readers. */
export function prepareTextReaders(): void {
  while (ready.length < READERS) ready.push(startWorker());
}

function startWorker(): Worker {
  const worker = new Worker(new URL("./textWorker.ts", import.meta.url), { type: "module" });
  // The host may be away just then.
  worker.addEventListener("error", () => {
    if (ready.includes(worker)) ready.splice(ready.indexOf(worker), 1);
  });
  return worker;
}

/** Starts as many readers as the file is worth: none for a small one. */
export async function openTextReaders(file: string): Promise<TextReader[]> {
  const about = await bridge().statFile?.(file);
  const address = bridge().getFileUrl?.(file);
  if (!about?.success || !address || about.size < SMALL_FILE) return [];
  const count = about.size > LARGE_FILE ? 1 : READERS;
  return Array.from({ length: count }, () => openTextReader(new URL(address, location.href).href));
}

/** Fetches the document itself: to copy a large one would hold up whoever does it. */
function openTextReader(address: string): TextReader {
  const worker = ready.pop() ?? startWorker();
  const waiting = new Map<number, (text: ReadPage | null) => void>();
  let isOver = false;
  const send = (request: TextRequest): void => worker.postMessage(request);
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
  send({ files: engineFiles, address });
  return {
    async read(page) {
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
