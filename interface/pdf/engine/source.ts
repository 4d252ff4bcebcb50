import { bridge } from "../../shared/bridge/bridge";
import { readLocalFile } from "../../shared/bridge/localFile";
import { openPdf, prepareWorker, type OpenPdf } from "./engine";

/** A file that did not change for so long is taken as written. */
const SETTLED_AFTER = 400;

/** A document and the file on this computer that it was read from. */
export interface PdfSource {
  path: string;
  data: Uint8Array<ArrayBuffer>;
}

/** The whole document, from the project or from the web. Rejects with a sentence that is fit to show. */
export async function loadPdfSource(path: string): Promise<PdfSource> {
  if (!isWebAddress(path)) return { path, data: await readLocalFile(path) };
  const answer = await bridge().fetchPdf?.(path);
  if (!answer) throw new Error("PDFs on the web can only be opened in the desktop app.");
  if (!answer.success) throw new Error(answer.error);
  return { path: answer.path, data: await readLocalFile(answer.path) };
}

/**
 * Opens the document at a path. Another program may still be writing it: then half a document comes, or
 * none that can be read, so it is read again until it has settled. `onChanged` hears of each time.
 */
export async function openPdfAt(
  path: string,
  isCancelled: () => boolean,
  onChanged: () => void,
): Promise<OpenPdf> {
  prepareWorker();
  for (;;) {
    const [before, opened] = await Promise.all([
      versionOf(path),
      settle(loadPdfSource(path).then(openSource)),
    ]);
    if (before && !isCancelled()) {
      const isFresh = Date.now() - before.mtime < SETTLED_AFTER;
      if (!opened.value && isFresh) await pause();
      const now = await versionOf(path);
      if ((now?.mtime !== before.mtime || now.size !== before.size) && !isCancelled()) {
        opened.value?.close();
        onChanged();
        await pause();
        continue;
      }
    }
    if (opened.value) return opened.value;
    throw opened.error;
  }
}

export function isWebAddress(path: string): boolean {
  return /^https?:\/\//i.test(path);
}

async function openSource({ path, data }: PdfSource): Promise<OpenPdf> {
  if (data.length === 0) throw new Error("This PDF is empty: the file has no content.");
  try {
    return await openPdf(data, path);
  } catch (error) {
    throw new Error(sentenceFor(error), { cause: error });
  }
}

function sentenceFor(error: unknown): string {
  const { name, message } = error as Error;
  if (name === "PasswordException") {
    return "This PDF is protected with a password. Save a copy without the password to read it here.";
  }
  if (name === "InvalidPDFException") return "This file is damaged, or it is not a PDF.";
  return message || "Could not open this PDF.";
}

/** Tells one version of a file from the next; null for what is not on this computer. */
async function versionOf(path: string): Promise<{ mtime: number; size: number } | null> {
  if (isWebAddress(path)) return null;
  const about = await bridge().statFile?.(path);
  return about?.success ? about : null;
}

function pause(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, SETTLED_AFTER));
}

async function settle<Value>(work: Promise<Value>): Promise<{ value?: Value; error?: unknown }> {
  return work.then(
    (value) => ({ value }),
    (error: unknown) => ({ error }),
  );
}
