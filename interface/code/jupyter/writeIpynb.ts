/*
 * Turns a notebook document into the text of its file. A generator walks the top-level members in
 * sorted order and hands each cell to a function of the caller's, which lets a caller keep the
 * text of unchanged cells or pause between pieces. Every piece is already indented for its place,
 * so joining the pieces in order gives the whole file.
 */
import {
  isRecord,
  newIpynbCell,
  newIpynbCellId,
  splitIpynbSource,
  type IpynbCell,
  type IpynbDocument,
  type IpynbOutput,
} from "./ipynb";

/** The file's text, in one stable form. */
export function serializeIpynb(document: IpynbDocument): string {
  return [...piecesOfIpynb(document, cellText)].join("");
}

/** The file's text in pieces, with each cell as `write` gives it. */
export function* piecesOfIpynb<Piece>(
  document: IpynbDocument,
  write: (cell: IpynbCell, id: string | undefined) => Piece,
): Generator<string | Piece> {
  const { cells, metadata, nbformat, nbformat_minor, extra } = document;
  // The named members come after the spread, so they win over members of the same name in `extra`.
  const members: Record<string, unknown> = { ...extra, cells, metadata, nbformat, nbformat_minor };
  let before = "{\n";
  for (const name of Object.keys(members).toSorted(byCodeUnits)) {
    yield `${before} ${JSON.stringify(name)}: `;
    // Compared by identity: the cells go out one by one instead of as one long string.
    if (members[name] === cells) yield* cellPieces(document, write);
    else yield stringifyIpynbJson(members[name], 1);
    before = ",\n";
  }
  yield "\n}\n";
}

function* cellPieces<Piece>(
  { cells, nbformat_minor }: IpynbDocument,
  write: (cell: IpynbCell, id: string | undefined) => Piece,
): Generator<string | Piece> {
  if (cells.length === 0) return yield "[]";
  const used = new Set<string>();
  let before = "[\n  ";
  for (const cell of cells) {
    yield before;
    // Cell ids belong to the format from 4.5 on; with a lower minor number the cell is written
    // without one.
    yield write(cell, nbformat_minor >= 5 ? freeId(cell.id, used) : undefined);
    before = ",\n  ";
  }
  yield "\n ]";
}

/**
 * The first cell with an id keeps it. Of two cells with the id "a", the second gets a new one, as
 * does a cell without any. The cell object itself stays as it is, so the new id is only in the
 * text.
 */
function freeId(id: string | undefined, used: Set<string>): string {
  let free = id;
  while (free === undefined || used.has(free)) free = newIpynbCellId();
  used.add(free);
  return free;
}

/** A cell's text at its place in the file. */
export function cellText(cell: IpynbCell, id: string | undefined): string {
  const isCode = cell.cell_type === "code";
  const content = {
    cell_type: cell.cell_type,
    metadata: cell.metadata,
    source: splitIpynbSource(cell.source),
    ...(id === undefined ? {} : { id }),
    ...(isCode
      ? { execution_count: cell.execution_count, outputs: cell.outputs.map(normalizeIpynbOutput) }
      : {}),
    ...(!isCode && cell.attachments !== undefined ? { attachments: cell.attachments } : {}),
  };
  return stringifyIpynbJson(content, 2);
}

/**
 * Text becomes a list of lines, as notebooks store it. Other values, such as base64 images or JSON
 * data, pass through whole.
 */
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

/**
 * Sorted keys and one blank of indentation: the form in which versions of a notebook compare well. The text
 * is made for a place that is so deep in the file.
 */
function stringifyIpynbJson(value: unknown, depth: 1 | 2): string {
  // The value is wrapped in one or two arrays so that JSON.stringify indents its inner lines for
  // that depth; then the wrapping is cut off. At depth 1, {a: 1} is printed inside "[\n " and
  // "\n]", and what remains starts with "{" and has its closing brace indented by one blank. The
  // cut lengths hold only for an indentation of 1.
  const text = JSON.stringify(depth === 1 ? [sorted(value)] : [[sorted(value)]], null, 1);
  return depth === 1
    ? text.slice("[\n ".length, -"\n]".length)
    : text.slice("[\n [\n  ".length, -"\n ]\n]".length);
}

function sorted(value: unknown): unknown {
  // Printed text may have a hundred thousand lines.
  if (Array.isArray(value))
    return value.every((item) => typeof item === "string") ? value : value.map(sorted);
  if (!isRecord(value)) return value;
  const members = Object.entries(value).toSorted(([a], [b]) => byCodeUnits(a, b));
  return Object.fromEntries(members.map(([name, member]) => [name, sorted(member)]));
}

/**
 * Does not depend on the user's language, unlike localeCompare: "Z" comes before "a" everywhere.
 */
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
