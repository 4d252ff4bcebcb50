/*
 * Turns a window event into a block on the page of each listening notebook that the request
 * concerns. The request's path decides whether this canvas answers, its type gives the default
 * size, and insertBlock does the rest. The returned function must be called when the canvas goes,
 * or the listener keeps acting on it.
 */
import { pathKey } from "../../../../bridge/rules/paths";
import type { Canvas } from "../../state/canvas";
import { insertBlock } from "./insertBlock";

/** The detail of the window event "canvas:insert-object", by which other panes hand content to a notebook. */
export interface InsertRequest {
  type?: string;
  content?: Record<string, unknown>;
  width?: number;
  height?: number;
  /** The notebook that is meant; every open one without it. */
  targetPath?: string;
}

const SIZES: Record<string, [width: number, height: number]> = { image: [420, 260], equation: [380, 110] };

export function isForNotebook(request: { targetPath?: string }, filePath: string): boolean {
  // Trailing slashes are dropped on both sides, so "notes/a/" and "notes/a" name the same
  // notebook.
  const key = (path: string): string => pathKey(path).replace(/\/+$/, "");
  return request.targetPath === undefined || key(request.targetPath) === key(filePath);
}

export function listenForInserts(canvas: Canvas): () => void {
  const insert = (event: Event): void => {
    const request = (event as CustomEvent<InsertRequest | null>).detail;
    if (!request?.type || !isForNotebook(request, canvas.place.filePath)) return;
    // Each side falls back by itself: an image with width 600 and height 0 becomes 600 by 260.
    const [width, height] = SIZES[request.type] ?? [420, 140];
    insertBlock(canvas, {
      type: request.type,
      content: request.content ?? {},
      width: request.width && request.width > 0 ? request.width : width,
      height: request.height && request.height > 0 ? request.height : height,
    });
  };
  window.addEventListener("canvas:insert-object", insert);
  return () => window.removeEventListener("canvas:insert-object", insert);
}
