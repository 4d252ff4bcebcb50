import { bridge } from "./bridge";

/** In bytes. Beyond it a window runs out of memory, with everything in it. */
const LARGEST = 1e9;

/** The bytes of a file on this computer. Rejects with a sentence that is fit to show. */
export async function readLocalFile(path: string): Promise<Uint8Array<ArrayBuffer>> {
  const address = bridge().getFileUrl?.(path);
  if (!address) throw new Error("Local files can only be read in the desktop app.");
  return bytesAt(address).catch(async () => {
    // The host may be away. A question to it is answered when it is back.
    await bridge().statFile?.(path);
    return bytesAt(address);
  });
}

/**
 * What the host sends from one of its addresses, also within a worker. `fetch` would take two to three
 * times as long to hand over a book. Rejects with a sentence that is fit to show.
 */
export function bytesAt(address: string): Promise<Uint8Array<ArrayBuffer>> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open("GET", address);
    request.responseType = "arraybuffer";
    request.addEventListener("readystatechange", () => {
      const size = Number(request.getResponseHeader("Content-Length"));
      if (request.readyState !== XMLHttpRequest.HEADERS_RECEIVED || size <= LARGEST) return;
      reject(tooLarge(size));
      request.abort();
    });
    request.addEventListener("load", () => {
      const bytes = new Uint8Array(request.response as ArrayBuffer);
      if (request.status === 200) resolve(bytes);
      else reject(new Error(new TextDecoder().decode(bytes)));
    });
    request.addEventListener("error", () => reject(new Error("The file could not be read to its end.")));
    request.send();
  });
}

/** Throws a sentence that is fit to show when what the host is about to send would be too much. */
export function refuseTooLarge(answer: Response): void {
  const size = Number(answer.headers.get("Content-Length"));
  if (size <= LARGEST) return;
  void answer.body?.cancel();
  throw tooLarge(size);
}

function tooLarge(size: number): Error {
  return new Error(`This file has ${Math.round(size / 1e6)} MB, which is more than this window can hold.`);
}
