/*
 * Gathers the document panes: PdfPane is loaded along with this module, the four viewers through
 * lazyPane and a dynamic import each.
 */
import { lazyPane } from "../../shared/panes/lazyPane";

export { default as PdfPane } from "./PdfPane";
export const NoteViewer = lazyPane("Loading note", () => import("./notes/NoteViewer"));
export const ImageViewer = lazyPane("Loading picture", () => import("./ImageViewer"));
export const VideoViewer = lazyPane("Loading film", () => import("./VideoViewer"));
export const AudioViewer = lazyPane("Loading sound", () => import("./AudioViewer"));
