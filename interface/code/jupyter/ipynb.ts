/** Jupyter notebooks, format 4, and how they are read. */

export type IpynbCellType = "code" | "markdown" | "raw";

/** One output as it stands in the file; what this program does not know is kept. */
export type IpynbOutput = { output_type: string } & Record<string, unknown>;

export interface IpynbCell {
  /** For the editor alone; never written. */
  key: string;
  cell_type: IpynbCellType;
  source: string;
  /** Empty for markdown and raw cells. */
  outputs: IpynbOutput[];
  execution_count: number | null;
  id?: string;
  metadata: Record<string, unknown>;
  attachments?: unknown;
}

export interface IpynbDocument {
  cells: IpynbCell[];
  metadata: Record<string, unknown>;
  nbformat: number;
  nbformat_minor: number;
  /** Every other member of the file's top level. */
  extra: Record<string, unknown>;
}

let keys = 0;

export function newIpynbCellId(): string {
  return Array.from({ length: 8 }, () => Math.floor(Math.random() * 16).toString(16)).join("");
}

export function newIpynbCellKey(): string {
  keys += 1;
  return `k${keys}-${newIpynbCellId()}`;
}

export function newIpynbCell(type: IpynbCellType, source = ""): IpynbCell {
  return {
    key: newIpynbCellKey(),
    cell_type: type,
    source,
    outputs: [],
    execution_count: null,
    id: newIpynbCellId(),
    metadata: {},
  };
}

/** Texts may be stored whole or as a list of lines. */
export function joinIpynbSource(value: unknown): string {
  if (Array.isArray(value)) return value.map(joinIpynbSource).join("");
  if (value === null || value === undefined) return "";
  return typeof value === "object" ? JSON.stringify(value) : String(value);
}

/** Lines with their ends. */
export function splitIpynbSource(text: string): string[] {
  return text.match(/[^\n]*\n|[^\n]+$/g) ?? [];
}

/** Throws an error whose message is fit to show when the text is no notebook of format 4. */
export function parseIpynb(text: string): IpynbDocument {
  let value: unknown;
  try {
    value = JSON.parse(text.replace(/^\ufeff/, ""));
  } catch (error) {
    throw new Error(
      `This file is not valid JSON, so it is not a notebook Jupyter could open either (${(error as Error).message}).`,
      { cause: error },
    );
  }
  if (!isRecord(value)) throw new Error("This file is JSON but not a notebook: it has no top-level object.");
  const { cells, metadata, nbformat, nbformat_minor, ...extra } = value;
  const format = Number(nbformat);
  if (format !== 4) {
    throw new Error(
      format !== 0 && format < 4
        ? `This notebook is in the old format ${format}. Open it in Jupyter once and save it to convert it to format 4.`
        : 'This file has no "nbformat": 4 field, so it is not a Jupyter notebook this editor can read.',
    );
  }
  if (!Array.isArray(cells)) throw new Error('This notebook has no "cells" list.');
  return {
    cells: cells.filter(isRecord).map(readCell),
    metadata: isRecord(metadata) ? metadata : {},
    nbformat: 4,
    nbformat_minor: Number(nbformat_minor) || 0,
    extra,
  };
}

function readCell(cell: Record<string, unknown>): IpynbCell {
  const type = cell.cell_type === "markdown" || cell.cell_type === "raw" ? cell.cell_type : "code";
  const isCode = type === "code";
  const id = typeof cell.id === "string" && cell.id !== "" ? cell.id : undefined;
  return {
    key: id === undefined ? newIpynbCellKey() : `id-${id}-${newIpynbCellKey()}`,
    cell_type: type,
    source: joinIpynbSource(cell.source),
    outputs: isCode && Array.isArray(cell.outputs) ? (cell.outputs.filter(isRecord) as IpynbOutput[]) : [],
    execution_count: isCode && typeof cell.execution_count === "number" ? cell.execution_count : null,
    ...(id === undefined ? {} : { id }),
    metadata: isRecord(cell.metadata) ? cell.metadata : {},
    ...("attachments" in cell ? { attachments: cell.attachments } : {}),
  };
}

/** The language that the notebook's kernel runs, in lower case. */
export function ipynbKernelLanguage(document: IpynbDocument): string {
  const kernel = member(document.metadata.kernelspec, "language");
  return (kernel || member(document.metadata.language_info, "name") || "python").toLowerCase();
}

export function ipynbKernelName(document: IpynbDocument): string {
  return member(document.metadata.kernelspec, "display_name") || ipynbKernelLanguage(document);
}

function member(record: unknown, name: string): string {
  const value = isRecord(record) ? record[name] : "";
  return typeof value === "string" ? value : "";
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
