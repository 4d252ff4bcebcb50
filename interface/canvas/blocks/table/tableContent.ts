/** What a table block holds. Rows may be shorter than the longest one. */
export type TableContent = {
  rows?: string[][];
  /** The first row is a header unless this is false. */
  hasHeader?: boolean;
  colAlignments?: string[];
  caption?: string;
  label?: string;
  columns?: number;
};

export type Alignment = "left" | "center" | "right";

export function rowsOf(table: TableContent): string[][] {
  return table.rows?.length ? table.rows : [[""]];
}

export function columnCount(table: TableContent): number {
  return Math.max(1, ...rowsOf(table).map((row) => row.length));
}

/** A table of one row has no header. */
export function hasHeaderRow(table: TableContent): boolean {
  return table.hasHeader !== false && rowsOf(table).length > 1;
}

export function alignmentOf(table: TableContent, column: number): Alignment {
  const given = table.colAlignments?.[column];
  if (given === "center" || given === "c") return "center";
  return given === "right" || given === "r" ? "right" : "left";
}

function alignmentsOf(table: TableContent): Alignment[] {
  return Array.from({ length: columnCount(table) }, (_, column) => alignmentOf(table, column));
}

/** Each change answers the fields that it changes. */

export function withCell(table: TableContent, row: number, column: number, text: string): TableContent {
  const columns = columnCount(table);
  const filled = rowsOf(table).map((cells) => Array.from({ length: columns }, (_, at) => cells[at] ?? ""));
  return { rows: filled.map((cells, at) => (at === row ? cells.with(column, text) : cells)) };
}

/** A spreadsheet's cells, as it copies them. Null for any other text, such as lines indented with tabs. */
export function cellsIn(text: string): string[][] | null {
  const rows = text
    .replace(/\r?\n$/, "")
    .split(/\r?\n/)
    .map((line) => line.split("\t"));
  const columns = rows[0]?.length ?? 0;
  const isTable = rows.length > 1 && columns > 1 && rows.every((row) => row.length === columns);
  return isTable && rows.some(([first]) => first !== "") ? rows : null;
}

/** Puts cells over those from a place on; the table grows where they need it. */
export function withCells(table: TableContent, row: number, column: number, cells: string[][]): TableContent {
  const columns = Math.max(columnCount(table), column + Math.max(...cells.map((line) => line.length)));
  const old = rowsOf(table);
  const rows = Array.from({ length: Math.max(old.length, row + cells.length) }, (_, line) =>
    Array.from({ length: columns }, (_, at) => cells[line - row]?.[at - column] ?? old[line]?.[at] ?? ""),
  );
  return { rows };
}

const NEXT: Record<Alignment, Alignment> = { left: "center", center: "right", right: "left" };

export function withNextAlignment(table: TableContent, column: number): TableContent {
  return { colAlignments: alignmentsOf(table).with(column, NEXT[alignmentOf(table, column)]) };
}

export function withColumn(table: TableContent): TableContent {
  const columns = columnCount(table);
  const rows = rowsOf(table).map((cells, row) => [
    ...Array.from({ length: columns }, (_, at) => cells[at] ?? ""),
    row === 0 && hasHeaderRow(table) ? `Header ${columns + 1}` : "",
  ]);
  return { rows, colAlignments: [...alignmentsOf(table), "left"] };
}

export function withoutColumn(table: TableContent, column: number): TableContent {
  if (columnCount(table) < 2) return {};
  return {
    rows: rowsOf(table).map((cells) => cells.filter((_, at) => at !== column)),
    colAlignments: alignmentsOf(table).toSpliced(column, 1),
  };
}

export function withRow(table: TableContent): TableContent {
  return { rows: [...rowsOf(table), Array.from({ length: columnCount(table) }, () => "")] };
}

export function withoutRow(table: TableContent, row: number): TableContent {
  return rowsOf(table).length < 2 ? {} : { rows: rowsOf(table).toSpliced(row, 1) };
}
