import { lazy } from "react";

export type { PagePress, PdfViewerProps } from "./viewer/PdfViewer";

export const PdfViewer = lazy(() => import("./viewer/PdfViewer"));
