import { bridge } from "../../shared/bridge/bridge";
import type { IpynbCell, IpynbDocument } from "./ipynb";
import type { ReadingAnswer } from "./readingWorker";
import { cellText, piecesOfIpynb } from "./writeIpynb";

/** Figures make notebooks long. Writing them lets the page go on in between. */
const AT_A_TIME = 10;
const LONG_TEXT = 20_000;

function breath(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve));
}

/** A notebook's file, and whether other programs have written it since it was last read or written here. */
export class NotebookFile {
  private known: string | null = null;
  private writing: Promise<unknown> = Promise.resolve();
  hasOthersChanges = false;

  constructor(public path: string) {}

  /** Rejects with a sentence fit to show; then what the file holds does not count as known. */
  async read(): Promise<IpynbDocument> {
    const state = await stateOf(this.path);
    const document = await readNotebook(this.path);
    this.known = state;
    this.hasOthersChanges = false;
    return document;
  }

  /** Rejects with a sentence fit to show. */
  async write(document: IpynbDocument): Promise<void> {
    const written = writeNotebook(this.path, document).then(async () => {
      this.known = await stateOf(this.path);
      this.hasOthersChanges = false;
    });
    this.writing = written.catch(() => undefined);
    await written;
  }

  /** To be called when the file has changed. Answers whether somebody else did it. */
  async notice(): Promise<boolean> {
    await this.writing;
    const state = await stateOf(this.path);
    if (state !== null && state !== this.known) this.hasOthersChanges = true;
    return this.hasOthersChanges;
  }
}

async function stateOf(path: string): Promise<string | null> {
  const about = await bridge().statFile?.(path);
  return about?.success ? `${about.mtime} ${about.size}` : null;
}

function readNotebook(path: string): Promise<IpynbDocument> {
  const address = bridge().getFileUrl?.(path);
  if (!address) return Promise.reject(new Error("Notebooks open in the desktop app."));
  const worker = new Worker(new URL("./readingWorker.ts", import.meta.url), { type: "module" });
  const cells: IpynbCell[] = [];
  return new Promise<IpynbDocument>((resolve, reject) => {
    worker.addEventListener("message", ({ data }: MessageEvent<ReadingAnswer>) => {
      if ("cell" in data) cells.push(data.cell);
      else if ("document" in data) resolve({ ...data.document, cells });
      else reject(new Error(data.failure));
    });
    worker.addEventListener("error", () => reject(new Error("Could not read the file.")));
    worker.postMessage(address);
  }).finally(() => worker.terminate());
}

async function writeNotebook(filePath: string, document: IpynbDocument): Promise<void> {
  const { writeFile, writeFileBlob } = bridge();
  const pieces: (string | Blob)[] = [];
  let started = performance.now();
  for (const piece of piecesOfIpynb(document, cellPiece)) {
    pieces.push(piece);
    // Short notebooks are written at once, also while their window is being closed.
    if (performance.now() - started < AT_A_TIME) continue;
    await breath();
    started = performance.now();
  }
  const whole = pieces.some((piece) => piece instanceof Blob) ? new Blob(pieces) : pieces.join("");
  const answer =
    typeof whole === "string"
      ? await writeFile?.(filePath, whole)
      : await (writeFileBlob?.(filePath, whole) ?? writeFile?.(filePath, await whole.text()));
  if (!answer?.success) throw new Error(answer?.error || "Could not write the file.");
}

const written = new WeakMap<IpynbCell, { id: string | undefined; piece: string | Blob }>();

/** A cell that has not changed is written once. The browser keeps what is long outside the page's memory. */
function cellPiece(cell: IpynbCell, id: string | undefined): string | Blob {
  const earlier = written.get(cell);
  if (earlier && earlier.id === id) return earlier.piece;
  const text = cellText(cell, id);
  const piece = text.length > LONG_TEXT ? new Blob([text]) : text;
  written.set(cell, { id, piece });
  return piece;
}
