import { lazy } from "react";

export const PdfPane = lazy(() => import("./PdfPane"));
export const NoteViewer = lazy(() => import("./notes/NoteViewer"));
export const ImageViewer = lazy(() => import("./ImageViewer"));
export const VideoViewer = lazy(() => import("./VideoViewer"));
export const AudioViewer = lazy(() => import("./AudioViewer"));
