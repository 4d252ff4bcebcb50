import { createStore, type StoreApi } from "zustand/vanilla";
import { currentInkSlots } from "../../shared/inkPalette";
import type { NotebookCell, NotebookLayout } from "../model/cells";
import { defaultInkColour, type CanvasObject, type Point } from "../model/objects";
import type { PageSize } from "../model/visible";

export type Tool = "select" | "pen" | "lasso" | "eraser";

/** Where the notebook lives. The file stays the same while a canvas is open. */
export interface CanvasPlace {
  /** Empty for a notebook without a file. */
  filePath: string;
  projectId?: string;
  projectDir?: string;
}

/** What the last export made, for the status line's button. */
export interface LastExport {
  fileName: string;
  savedPath?: string;
  dataUrl?: string;
}

export interface CanvasState {
  /** Nothing is saved before the notebook is "ready". */
  phase: "loading" | "ready" | "failed";
  notebookId: string;
  title: string;
  /** In section form, in paint order. Changed only through the operations of `objectList.ts`. */
  objects: CanvasObject[];
  cells: NotebookCell[];
  activeCellId: string | null;
  /** Null while the notebook has no sections. */
  layout: NotebookLayout | null;
  /** In page units. */
  page: PageSize;
  canUndo: boolean;
  canRedo: boolean;

  selection: readonly string[];
  lasso: readonly Point[];
  tool: Tool;
  fingerDraws: boolean;
  penColour: string;
  penWidth: number;
  eraserSize: number;
  /** From 0.4 to 3. */
  zoom: number;

  isSaving: boolean;
  /** Epoch milliseconds. */
  savedAt: number | null;
  /** Why loading or saving failed; empty when neither did. */
  problem: string;
  /** The line under the toolbar. Set it with `showStatus`. */
  status: string;
  /** Keeps the status line from leaving while work goes on, named by who works. */
  busyWith: ReadonlySet<string>;
  lastExport: LastExport | null;
  /** The size of the block that is being resized. */
  resizing: { id: string; width: number; height?: number } | null;
}

export type CanvasStore = StoreApi<CanvasState>;

export function createCanvasStore(): CanvasStore {
  return createStore<CanvasState>(() => ({
    phase: "loading",
    notebookId: "",
    title: "Untitled Notebook",
    objects: [],
    cells: [],
    activeCellId: null,
    layout: null,
    page: { width: 0, height: 1800 },
    canUndo: false,
    canRedo: false,
    selection: [],
    lasso: [],
    tool: "pen",
    fingerDraws: false,
    penColour: currentInkSlots()[0]?.value ?? defaultInkColour,
    penWidth: 2,
    eraserSize: 24,
    zoom: 1,
    isSaving: false,
    savedAt: null,
    problem: "",
    status: "",
    busyWith: new Set(),
    lastExport: null,
    resizing: null,
  }));
}
