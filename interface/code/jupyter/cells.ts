import type { IpynbCell, IpynbCellType } from "./ipynb";

/** Changes of a notebook's list of cells. Unchanged cells keep their identity. */

export function indexOfCell(cells: IpynbCell[], key: string | null): number {
  return cells.findIndex((cell) => cell.key === key);
}

export function changeCell(cells: IpynbCell[], key: string, fields: Partial<IpynbCell>): IpynbCell[] {
  return cells.map((cell) => (cell.key === key ? { ...cell, ...fields } : cell));
}

export function insertCell(cells: IpynbCell[], cell: IpynbCell, index: number): IpynbCell[] {
  return cells.toSpliced(Math.min(Math.max(0, index), cells.length), 0, cell);
}

/** Swaps a cell with its neighbour; at the end of the list nothing changes. */
export function moveCell(cells: IpynbCell[], key: string, step: -1 | 1): IpynbCell[] {
  const from = indexOfCell(cells, key);
  const [cell, neighbour] = [cells[from], cells[from + step]];
  return cell && neighbour ? cells.with(from, neighbour).with(from + step, cell) : cells;
}

/** Outputs belong to code; a cell that becomes text loses them. */
export function withType(cell: IpynbCell, type: IpynbCellType): IpynbCell {
  return type === "code"
    ? { ...cell, cell_type: type }
    : { ...cell, cell_type: type, outputs: [], execution_count: null };
}

export function withoutOutputs(cell: IpynbCell): IpynbCell {
  const isClean = cell.outputs.length === 0 && cell.execution_count === null;
  return cell.cell_type !== "code" || isClean ? cell : { ...cell, outputs: [], execution_count: null };
}
