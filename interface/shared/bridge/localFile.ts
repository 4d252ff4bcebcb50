import { bridge } from "./bridge";

/** The bytes of a file on this computer. Rejects with a sentence that is fit to show. */
export async function readLocalFile(path: string): Promise<Uint8Array<ArrayBuffer>> {
  const address = bridge().getFileUrl?.(path);
  if (!address) throw new Error("Local files can only be read in the desktop app.");
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(await answer.text());
  return new Uint8Array(await answer.arrayBuffer());
}
