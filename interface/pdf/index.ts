import { lazyPane } from "../shared/panes/lazyPane";

export type { PagePress, PdfViewerProps } from "./viewer/PdfViewer";

const load = () => import("./viewer/PdfViewer");

/** One PDF as a column of pages, from the project or from the web. */
export const PdfViewer = lazyPane("Loading PDF", load);

/** Gets ready what the first document would wait for. To be called when the window has time. */
export async function preparePdfViewer(): Promise<void> {
  const { prepareNextDocument } = await load();
  prepareNextDocument();
}
