import type { Outcome, Remover } from "./outcome";

export type CanvasObjectType =
  | "sketch"
  | "paragraph"
  | "equation"
  | "image"
  | "code_cell"
  | "table"
  | "link"
  | "shape";

/** One ink stroke or block of a notebook. Never changed in place: a change makes a new value. */
export interface CanvasObject<Content = Record<string, unknown>> {
  id: string;
  /** One of `CanvasObjectType`; files from newer versions may hold others, which are kept as they are. */
  type: string;
  x: number;
  y: number;
  width: number;
  height: number;
  zIndex: number;
  cellId?: string | null;
  content: Content;
  isEditing: boolean;
  /** Unix seconds. */
  createdAt: number;
  hidden?: boolean;
  supersededBy?: string;
  flow?: boolean;
  pinnedWidth?: boolean;
  isLocked?: boolean;
  isCandidate?: boolean;
}

/** An object of which only its place or its flags may have changed. */
export type ChangedObject = Omit<CanvasObject, "content"> & Partial<Pick<CanvasObject, "content">>;

export type SectionLevel = "part" | "chapter" | "section" | "subsection" | "subsubsection" | "none";

/** One section of a notebook. */
export interface NotebookCell {
  id: string;
  notebookId?: string;
  /** From 1. */
  ordinal: number;
  title: string | null;
  level: SectionLevel;
  collapsed: boolean;
}

export interface NotebookRecord {
  id: string;
  title: string;
  objects: CanvasObject[];
  projectId?: string;
}

type CellsAnswer<Fields = object> = Outcome<{ cells?: NotebookCell[] } & Fields>;

export interface RecognizedBlock {
  type: string;
  latex?: string;
  text?: string;
  level?: number;
  confidence?: number;
}

export interface RecognizedInk {
  latex: string;
  text?: string;
  /** From 0 to 1, when the model has said how sure it is. */
  confidence?: number;
  isMixed?: boolean;
  semanticBlocks?: RecognizedBlock[];
  directives?: { text: string }[];
  engine: string;
}

export interface InkRequest {
  mode?: "math" | "markdown" | "auto";
  strokeData?: { points?: unknown; selectedObjects?: CanvasObject[]; imageBase64?: string };
  imageBase64?: string;
  /** The notebook's file, so that the host can refuse private ones too. */
  filePath?: string;
}

export interface SyncBlock {
  id: string;
  cellId: string | null;
  status: "synced" | "human_edited" | "transcribed" | "pending" | "conflict";
  origin: string;
  bounds: { left: number; top: number; right: number; bottom: number };
  isNote?: boolean;
  target?: { rect: unknown };
  memberIds: string[];
}

export interface CompileProblem {
  cellId: string | null;
  blockId: string | null;
  message: string;
  origin: string;
  file?: string;
  line?: number;
}

export interface NotebookLink {
  connected: boolean;
  texPath?: string;
  texClass?: string | null;
  inkEdited?: number;
  typedEdited?: number;
  unplaced?: number;
  notebookId?: string;
  notebookPath?: string;
  title?: string;
}

type NotebookRequest = { notebookId: string };

export interface NotebooksBridge {
  notebookCreate(request: {
    projectId: string;
    projectDir: string;
    title: string;
  }): Promise<Outcome<{ notebookId: string; filePath: string; title: string }>>;
  /** A damaged file answers a failure, never an empty notebook. */
  notebookLoad(request: { filePath: string }): Promise<Outcome<{ data: NotebookRecord; revision: number }>>;
  notebookSave(request: {
    notebookId: string;
    filePath: string;
    title: string;
    objects: CanvasObject[];
    projectId?: string;
    /** When given, the save is refused as stale if the file has moved on. */
    baseRevision?: number;
  }): Promise<Outcome<{ revision: number; stale?: boolean; filePath?: string }>>;
  /** Applied only to the state that `baseRevision` names; otherwise the answer is `stale`. */
  notebookSaveDelta(request: {
    notebookId: string;
    filePath: string;
    title: string;
    projectId?: string;
    baseRevision: number;
    /**
     * Every id in its order. Left out when the order follows by itself: changed objects keep their
     * places and new ones stand at the end in the order of `changed`. So a stroke costs its own size.
     */
    order?: string[];
    /** Without `content` an object keeps what it had, so that moving a picture does not send it again. */
    changed: ChangedObject[];
    removed: string[];
  }): Promise<Outcome<{ revision: number; stale?: boolean }>>;
  notebookRecognizeInk(request: InkRequest): Promise<Outcome<{ data: RecognizedInk }>>;
  notebookInkToSvg(request: {
    imageBase64: string;
    width: number;
    height: number;
    filePath?: string;
  }): Promise<Outcome<{ data: { svg: string; corrections?: string[]; engine: string } }>>;
  notebookDrawFromNote(request: {
    request: string;
    kind: "diagram" | "illustration";
    context: string;
  }): Promise<
    Outcome<{
      data:
        | { kind: "svg"; svg: string; engine: string }
        | { mimeType: string; base64: string; engine: string };
    }>
  >;

  notebookCellsList(request: NotebookRequest): Promise<
    Outcome<{
      cells: NotebookCell[];
      /** Of the objects, as `notebookLoad` would answer it now. */
      revision?: number;
      backfilled?: number;
      connected?: boolean;
      texPath?: string;
    }>
  >;
  notebookCellsInsert(
    request: NotebookRequest & { afterCellId?: string | null; title?: string; level?: SectionLevel },
  ): Promise<CellsAnswer<{ cellId: string; level?: SectionLevel }>>;
  notebookCellsMerge(
    request: NotebookRequest & { cellId: string },
  ): Promise<CellsAnswer<{ mergedIntoId: string }>>;
  notebookCellsSplit(
    request: NotebookRequest & { cellId: string; atBlockId: string },
  ): Promise<CellsAnswer<{ cellId: string; movedBlockIds: string[] }>>;
  notebookCellsRename(
    request: NotebookRequest & { cellId: string; title: string },
  ): Promise<CellsAnswer<{ level?: SectionLevel }>>;
  notebookCellsReorder(
    request: NotebookRequest & { cellId: string; beforeCellId: string | null },
  ): Promise<CellsAnswer<{ changed: boolean; moved?: string[]; refused?: boolean }>>;
  notebookCellsDelete(
    request: NotebookRequest & { cellId: string },
  ): Promise<CellsAnswer<{ cellId: string; removedLines: number }>>;
  notebookCellsCollapse(request: NotebookRequest & { cellId: string; collapsed: boolean }): Promise<Outcome>;
  notebookCellsRanges(
    request: NotebookRequest,
  ): Promise<Outcome<{ texPath: string; ranges: { id: string; startLine: number }[] }>>;
  notebookCellsLatex(request: NotebookRequest & { cellId: string }): Promise<Outcome<{ latex: string }>>;

  notebookLinkStatus(request: { notebookId?: string; texPath?: string }): Promise<NotebookLink>;
  notebookConnectLatex(
    request: NotebookRequest & { title: string; documentClass?: string; texPath?: string },
  ): Promise<Outcome<{ texPath: string; documentClass?: string; created: boolean }>>;
  notebookDisconnectLatex(request: NotebookRequest): Promise<Outcome>;
  notebookChangeDocumentClass(
    request: NotebookRequest & { documentClass: string },
  ): Promise<Outcome<{ carried: string[]; dropped: string[] }>>;
  notebookExportMarkdown(
    request: NotebookRequest,
  ): Promise<Outcome<{ mdPath: string; sourceBlocks: number }>>;
  notebookSyncPlan(request: NotebookRequest & { objects: CanvasObject[] }): Promise<
    Outcome<{
      blocks: SyncBlock[];
      needTranscription: {
        id: string;
        subject?: "ink" | "picture" | "text";
        objectId?: string;
        memberIds?: string[];
        noteMemberIds?: string[];
      }[];
    }>
  >;
  notebookSyncApply(
    request: NotebookRequest & {
      objects: CanvasObject[];
      crops?: {
        blockId: string;
        memberIds: string[];
        imageBase64: string;
        subject: string;
        targetId?: string;
      }[];
      askOnOverlap?: boolean;
      prefer?: "notebook" | "tex";
    },
  ): Promise<Outcome<Record<string, unknown>>>;
  onNotebookSyncProgress(
    callback: (progress: { notebookId: string; done: number; total: number; batch: number }) => void,
  ): Remover;
  notebookRemoteSync(request: { notebookId: string; texPath: string }): Promise<Record<string, unknown>>;
  notebookSyncFromTex(request: { texPath: string }): Promise<Record<string, unknown>>;
  notebookCompileProblems(request: {
    notebookId: string;
    texPath: string;
    errors: unknown[];
    log: string;
  }): Promise<{ notebookId: string; problems: CompileProblem[] }>;
  notebookConvertCellToTyped(request: NotebookRequest & { cellId: string; objects: CanvasObject[] }): Promise<
    Outcome<{
      objects: CanvasObject[];
      hides: { id: string; supersededBy: string }[];
      created: CanvasObject[];
      converted: number;
      notConverted: { error: string }[];
    }>
  >;
  notebookUndoDemotion(
    request: NotebookRequest & { blockId: string; objects: CanvasObject[] },
  ): Promise<
    Outcome<{ objects: CanvasObject[]; restored: number; restoredIds: string[]; removedIds: string[] }>
  >;
  notebookRestoreCompile(
    request: NotebookRequest & { checkpointId: string; objects: CanvasObject[] },
  ): Promise<Outcome<{ objects: CanvasObject[]; texPath: string; at: number | string }>>;
  notebookCompileHistory(
    request: NotebookRequest,
  ): Promise<Outcome<{ checkpoints: { id: string; at: number | string; kind: string }[] }>>;
  notebookCitationLibrary(
    request: NotebookRequest,
  ): Promise<
    Outcome<{ rows: { id: string; key: string; title: string; authors: string[]; year: string }[] }>
  >;
  notebookSlideLines(request: NotebookRequest): Promise<
    Outcome<{
      slides: { cellId: string; line: number; probes: number[]; ordinal: number }[];
      texPath: string;
    }>
  >;
  notebookTexCellLines(request: { texPath: string; text: string }): Promise<
    Outcome<{
      mapped: boolean;
      cells: (Pick<NotebookCell, "id" | "ordinal" | "title" | "level"> & { line: number })[];
    }>
  >;
}
