/** Reads and writes Jupyter notebooks, format 4, in one stable form. */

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

export function serializeIpynb(document: IpynbDocument): string {
  const used = new Set<string>();
  const writesIds = document.nbformat_minor >= 5;
  const cells = document.cells.map((cell) => cellText(cell, writesIds ? freeId(cell.id, used) : undefined));
  const { metadata, nbformat, nbformat_minor, extra } = document;
  const members = Object.entries({ ...extra, metadata, nbformat, nbformat_minor })
    .map(([name, value]) => [name, indented(stringifyIpynbJson(value), 1)] as const)
    .concat([["cells", cells.length === 0 ? "[]" : `[\n  ${cells.join(",\n  ")}\n ]`]])
    .toSorted(([a], [b]) => byCodeUnits(a, b));
  return `{\n${members.map(([name, text]) => ` ${JSON.stringify(name)}: ${text}`).join(",\n")}\n}\n`;
}

const written = new WeakMap<IpynbCell, { id: string | undefined; text: string }>();

/** A cell's text at its place in the file. Figures make it long, so an unchanged cell is written once. */
function cellText(cell: IpynbCell, id: string | undefined): string {
  const earlier = written.get(cell);
  if (earlier && earlier.id === id) return earlier.text;
  const isCode = cell.cell_type === "code";
  const text = stringifyIpynbJson({
    cell_type: cell.cell_type,
    metadata: cell.metadata,
    source: splitIpynbSource(cell.source),
    ...(id === undefined ? {} : { id }),
    ...(isCode
      ? { execution_count: cell.execution_count, outputs: cell.outputs.map(normalizeIpynbOutput) }
      : {}),
    ...(!isCode && cell.attachments !== undefined ? { attachments: cell.attachments } : {}),
  });
  const placed = indented(text, 2);
  written.set(cell, { id, text: placed });
  return placed;
}

function indented(text: string, depth: number): string {
  return text.replaceAll("\n", `\n${" ".repeat(depth)}`);
}

function freeId(id: string | undefined, used: Set<string>): string {
  let free = id;
  while (free === undefined || used.has(free)) free = newIpynbCellId();
  used.add(free);
  return free;
}

function normalizeIpynbOutput(output: IpynbOutput): IpynbOutput {
  if (output.output_type === "stream") {
    return typeof output.text === "string" ? { ...output, text: splitIpynbSource(output.text) } : output;
  }
  const isDisplay = output.output_type === "display_data" || output.output_type === "execute_result";
  if (!isDisplay || !isRecord(output.data)) return output;
  const data = Object.entries(output.data).map(([mime, value]) => {
    const isText = mime.startsWith("text/") || mime === "image/svg+xml";
    return [mime, isText && typeof value === "string" ? splitIpynbSource(value) : value];
  });
  return {
    ...output,
    data: Object.fromEntries(data) as Record<string, unknown>,
    metadata: isRecord(output.metadata) ? output.metadata : {},
  };
}

/** Sorted keys and one blank of indentation: the form in which versions of a notebook compare well. */
function stringifyIpynbJson(value: unknown): string {
  return JSON.stringify(
    value,
    (_key, member: unknown) =>
      isRecord(member)
        ? Object.fromEntries(Object.entries(member).toSorted(([a], [b]) => byCodeUnits(a, b)))
        : member,
    1,
  );
}

function byCodeUnits(a: string, b: string): number {
  return a < b ? -1 : a > b ? 1 : 0;
}

/** The file of a new notebook with this title. */
export function newIpynbNotebook(name: string): string {
  return serializeIpynb({
    cells: [
      newIpynbCell("markdown", `# ${name}`),
      newIpynbCell("code", "import numpy as np\nimport matplotlib.pyplot as plt"),
    ],
    metadata: {
      kernelspec: { display_name: "Python 3", language: "python", name: "python3" },
      language_info: { name: "python" },
    },
    nbformat: 4,
    nbformat_minor: 5,
    extra: {},
  });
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
