import { open } from "node:fs/promises";
import path from "node:path";
import { decodeSafely } from "../../bridge/rules/fileAddress";
import { safeFileName } from "../../bridge/rules/fileNames";
import { publicFetch, type Web } from "../system/publicFetch";

const LARGEST = 500_000_000;
const LONGEST = 5 * 60_000;
/** A PDF says what it is within its first bytes; servers often call it something else. */
const SIGNATURE_WITHIN = 1024;

/** Keeps the PDF at a web address in `folder` and answers its path. Throws a sentence when it is no PDF. */
export async function storeWebPdf(url: string, folder: string, web?: Web): Promise<string> {
  const limits = { accept: "application/pdf,*/*;q=0.5", largest: LARGEST, longest: LONGEST };
  const answer = await publicFetch(url, limits, web);
  const name = decodeSafely(path.posix.basename(new URL(answer.url).pathname));
  const file = path.join(folder, safeFileName(name, "document.pdf"));
  const target = await open(file, "wx");
  try {
    let start = Buffer.alloc(0);
    let isPdf = false;
    for await (const piece of answer.body) {
      if (!isPdf) {
        start = Buffer.concat([start, piece]);
        isPdf = start.subarray(0, SIGNATURE_WITHIN).includes("%PDF-");
        if (!isPdf && start.length >= SIGNATURE_WITHIN) break;
      }
      await target.appendFile(piece);
    }
    if (!isPdf) throw new Error(refusalFor(start, answer.headers["content-type"] ?? ""));
  } finally {
    answer.close();
    await target.close();
  }
  return file;
}

function refusalFor(start: Buffer, type: string): string {
  if (start.length === 0) return "This address answers nothing.";
  const isPage = /html/i.test(type) || /^\s*<(!doctype|html)/i.test(start.toString("latin1"));
  return isPage
    ? "This address leads to a web page, not to a PDF."
    : "What this address leads to is not a PDF.";
}
