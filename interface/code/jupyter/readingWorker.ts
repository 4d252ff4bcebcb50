import { messageOf } from "../../shared/bridge/bridge";
import { refuseTooLarge } from "../../shared/bridge/localFile";
import { parseIpynb, type IpynbCell, type IpynbDocument } from "./ipynb";

/**
 * Reads a notebook's file beside the window. Each cell comes by itself, so that taking over a long notebook
 * never holds up the page.
 */

export type ReadingAnswer =
  | { cell: IpynbCell }
  /** Comes last, with everything but the cells. */
  | { document: IpynbDocument }
  | { failure: string };

addEventListener("message", ({ data: address }: MessageEvent<string>) => {
  void read(address).catch((error: unknown) => answer({ failure: messageOf(error) }));
});

async function read(address: string): Promise<void> {
  const { cells, ...document } = parseIpynb(await textAt(address));
  for (const cell of cells) answer({ cell });
  answer({ document: { ...document, cells: [] } });
}

async function textAt(address: string): Promise<string> {
  const response = await fetch(address);
  refuseTooLarge(response);
  try {
    if (!response.ok) throw new Error(response.statusText);
    return new TextDecoder("utf-8", { fatal: true }).decode(await response.arrayBuffer());
  } catch (error) {
    throw new Error("Could not read the file.", { cause: error });
  }
}

function answer(value: ReadingAnswer): void {
  postMessage(value);
}
