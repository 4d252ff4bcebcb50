/*
 * Fetches PDFs from web addresses for a page, keeping each in an upload folder of its own that is
 * deleted when the page leaves or the fetch fails.
 */
import { rm } from "node:fs/promises";
import path from "node:path";
import type { PdfBridge } from "../../bridge/pdf";
import type { Family } from "../family";
import { storeWebPdf } from "./webPdf";

export const pdfFamily: Family<PdfBridge> = {
  open(page) {
    const folders = new Set<string>();
    page.onLeave(async () => {
      for (const folder of folders) await rm(folder, { recursive: true, force: true });
    });
    return {
      async fetchPdf(url) {
        const folder = path.dirname(page.home.path("uploads", `web-${crypto.randomUUID()}`, "x"));
        // Noted before the download begins, so a page that leaves meanwhile still finds it.
        folders.add(folder);
        try {
          return { success: true, path: await storeWebPdf(url, folder) };
        } catch (error) {
          await rm(folder, { recursive: true, force: true });
          folders.delete(folder);
          return { success: false, error: (error as Error).message };
        }
      },
    };
  },
};
