import type { PageLayers } from "./PageLayers";

/** One page of the column. Its box and what lies in it come and go with the view. */
export interface PdfPageEntry {
  /** From 1. */
  pageNum: number;
  wrapper: HTMLElement;
  /** At zoom 1, in page units. */
  width: number;
  height: number;
  canvas?: HTMLCanvasElement;
  /** The zoom at which `canvas` was drawn. */
  renderedScale?: number;
  task?: { zoom: number; cancel(): void };
  /** The page cannot be drawn and says so. */
  failed?: boolean;
  layers?: PageLayers;
}
