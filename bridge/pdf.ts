import type { Outcome } from "./outcome";

export interface PdfBridge {
  /**
   * Fetches a PDF from the web: the page itself may not read other sites. The copy at `path` stays until
   * the window is closed. Fails for anything that is not a PDF.
   */
  fetchPdf(url: string): Promise<Outcome<{ path: string }>>;
}
