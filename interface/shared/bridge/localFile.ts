import { bridge } from "./bridge";

/** In bytes. Beyond it a window runs out of memory, with everything in it. */
const LARGEST = 1e9;

/** The bytes of a file on this computer. Rejects with a sentence that is fit to show. */
export async function readLocalFile(path: string): Promise<Uint8Array<ArrayBuffer>> {
  const address = bridge().getFileUrl?.(path);
  if (!address) throw new Error("Local files can only be read in the desktop app.");
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(await answer.text());
  refuseTooLarge(answer);
  return new Uint8Array(await answer.arrayBuffer());
}

/** Throws a sentence that is fit to show when what the host is about to send would be too much. */
export function refuseTooLarge(answer: Response): void {
  const size = Number(answer.headers.get("Content-Length"));
  if (size <= LARGEST) return;
  void answer.body?.cancel();
  throw new Error(`This file has ${Math.round(size / 1e6)} MB, which is more than this window can hold.`);
}
