import type { CanvasObject, SectionLevel } from "../notebooks";
import { stripUnembeddedPictures } from "./notebookPictures";

/** A section as a notebook file keeps it: the list's order is the sections' order. */
export interface FileCell {
  id: string;
  title: string | null;
  level: SectionLevel;
}

/** The content of a ".rnb" file. */
export interface NotebookFile {
  id: string;
  projectId?: string;
  title: string;
  version: string;
  /** Unix seconds. */
  updated_at: number;
  objects: CanvasObject[];
  cells?: FileCell[];
}

export interface ReadNotebook {
  id: string | null;
  title: string;
  updated_at: number;
  objects: CanvasObject[];
  cells: FileCell[];
}

export type Refused = { ok: false; error: string };

export const notebookFileVersion = "2.0";
export const untitledNotebook = "Untitled Notebook";

const LEVELS: ReadonlySet<unknown> = new Set([
  "part",
  "chapter",
  "section",
  "subsection",
  "subsubsection",
  "none",
]);

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

function isText(value: unknown): value is string {
  return typeof value === "string" && value !== "";
}

/** The sections of a file in clean form; what is no section, or repeats an id, is left out. */
export function normalizeFileCells(cells: unknown): FileCell[] {
  if (!Array.isArray(cells)) return [];
  const byId = new Map<string, FileCell>();
  for (const cell of cells as unknown[]) {
    if (!isRecord(cell) || !isText(cell.id) || byId.has(cell.id)) continue;
    byId.set(cell.id, {
      id: cell.id,
      title: isText(cell.title) ? cell.title : null,
      level: LEVELS.has(cell.level) ? (cell.level as SectionLevel) : "none",
    });
  }
  return [...byId.values()];
}

export function sameFileCells(a: unknown, b: unknown): boolean {
  return JSON.stringify(normalizeFileCells(a)) === JSON.stringify(normalizeFileCells(b));
}

/** The file of a notebook, for those who write one without the host. */
export function notebookFileRecord(
  notebook: { id: string; projectId?: string; title: string; updated_at?: number; objects: CanvasObject[] },
  cells?: unknown,
): NotebookFile {
  const fileCells = normalizeFileCells(cells);
  return {
    id: notebook.id,
    ...(notebook.projectId ? { projectId: notebook.projectId } : {}),
    title: notebook.title || untitledNotebook,
    version: notebookFileVersion,
    updated_at: notebook.updated_at || Math.floor(Date.now() / 1000),
    objects: Array.isArray(notebook.objects) ? notebook.objects : [],
    ...(fileCells.length > 0 ? { cells: fileCells } : {}),
  };
}

/**
 * Why a file is refused. Ids are what saves, undo and sections go by, so none may be missing or shared.
 */
export const notebookFaults = {
  unreadable: "This file is not a notebook (it could not be read).",
  foreign: "This file is not a notebook.",
  noId: "This notebook is damaged: something on its pages has no id.",
  sharedId: "This notebook is damaged: two things on its pages share an id.",
};

/** What is wrong with the next object of a file, given the ids before it. */
export function objectFault(object: unknown, seen: { has(id: string): boolean }): string | null {
  if (!isRecord(object) || !isText(object.id) || typeof object.type !== "string") return notebookFaults.noId;
  return seen.has(object.id) ? notebookFaults.sharedId : null;
}

function parseNotebookFile(
  text: string,
): { ok: true; file: Record<string, unknown>; objects: CanvasObject[] } | Refused {
  let file: unknown;
  try {
    file = JSON.parse(text);
  } catch {
    return { ok: false, error: notebookFaults.unreadable };
  }
  if (!isRecord(file) || !Array.isArray(file.objects)) return { ok: false, error: notebookFaults.foreign };
  const objects = file.objects as CanvasObject[];
  const seen = new Set<string>();
  for (const object of objects) {
    const error = objectFault(object, seen);
    if (error) return { ok: false, error };
    seen.add(object.id);
  }
  return { ok: true, file, objects };
}

/**
 * Reads a notebook file that came from another computer: pictures that it only names are taken out
 * and counted, since their files did not travel with it.
 */
export function readNotebookFile(
  content: string | Uint8Array,
): { ok: true; notebook: ReadNotebook; missingPictures: number } | Refused {
  const parsed = parseNotebookFile(typeof content === "string" ? content : new TextDecoder().decode(content));
  if (!parsed.ok) return parsed;
  const { file } = parsed;
  const { objects } = stripUnembeddedPictures(parsed.objects);
  const title = typeof file.title === "string" ? file.title.trim() : "";
  return {
    ok: true,
    notebook: {
      id: isText(file.id) ? file.id : null,
      title: title || untitledNotebook,
      updated_at:
        typeof file.updated_at === "number" && Number.isFinite(file.updated_at) ? file.updated_at : 0,
      objects,
      cells: normalizeFileCells(file.cells),
    },
    missingPictures: objects.filter(
      (object) => object.type === "image" && isRecord(object.content) && object.content.srcOmitted === true,
    ).length,
  };
}
