import { lazy } from "react";
import { lazyPane } from "../../shared/panes/lazyPane";

export const PdfPane = lazyPane("Loading PDF", () => import("./PdfPane"));
export const NoteViewer = lazy(() => import("./notes/NoteViewer"));
export const ImageViewer = lazy(() => import("./ImageViewer"));
export const VideoViewer = lazy(() => import("./VideoViewer"));
export const AudioViewer = lazy(() => import("./AudioViewer"));
