import { lazyPane } from "../shared/panes/lazyPane";

export type { PagePress, PdfViewerProps } from "./viewer/PdfViewer";

/** One PDF as a column of pages, from the project or from the web. */
export const PdfViewer = lazyPane("Loading PDF", () => import("./viewer/PdfViewer"));
