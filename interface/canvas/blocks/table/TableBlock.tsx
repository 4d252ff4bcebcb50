/*
 * Shows a table block either as a finished table or as a grid of text fields, depending on whether
 * the block is being edited. Neither form keeps table data of its own: both read the block's
 * content through the helpers of tableContent, which fill in missing rows, cells and alignments.
 * In the editor a handler asks one of those helpers for a patch with just the changed fields and
 * hands it to the canvas objects under the block's id. The next render then starts from the
 * content passed in, so row and column indexes are valid for that render alone.
 */
import { AlignCenter, AlignLeft, AlignRight, Plus, Table, Trash2 } from "lucide-react";
import { Button, classNames, IconButton, TextField } from "../../../shared/controls";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import { selectSample } from "../insert/samples";
import { RichText } from "../text/RichText";
import {
  alignmentOf,
  cellsIn,
  columnCount,
  hasHeaderRow,
  rowsOf,
  withCell,
  withCells,
  withColumn,
  withNextAlignment,
  withoutColumn,
  withoutRow,
  withRow,
  type TableContent,
} from "./tableContent";

export function TableBlock({ block, isSelected }: BlockViewProps<TableContent>) {
  return block.isEditing ? (
    <TableEditor id={block.id} table={block.content} autoFocus={isSelected} />
  ) : (
    <TableView table={block.content} />
  );
}

function Badge() {
  return (
    <span
      data-export-ignore
      className="flex items-center gap-1 rounded bg-emerald-50 px-1.5 py-0.5 text-secondary font-medium text-emerald-800"
    >
      <Table size={13} aria-hidden /> Table
    </span>
  );
}

/**
 * Lists the column indexes up to the longest row, so that short rows still get a cell in every
 * column. Rows of one and two cells give [0, 1], and a table without rows gives [0]. Callers must
 * therefore expect row[column] to be undefined and supply an empty text.
 */
function columnsOf(table: TableContent): number[] {
  return Array.from({ length: columnCount(table) }, (_, column) => column);
}

function TableView({ table }: { table: TableContent }) {
  const rows = rowsOf(table);
  const columns = columnsOf(table);
  const hasHeader = hasHeaderRow(table);
  // The header is drawn in its own thead, so it has to leave the body or it would appear twice.
  // hasHeaderRow is true only with at least two rows, which means the body keeps at least one row
  // after the slice.
  const body = hasHeader ? rows.slice(1) : rows;
  return (
    <div className="flex flex-col items-start gap-2">
      <Badge />
      <div className="w-full overflow-x-auto">
        <table className="w-full border-collapse">
          {hasHeader && (
            <thead className="border-y-2 border-ink">
              <tr>
                {columns.map((column) => (
                  <th
                    key={column}
                    style={{ textAlign: alignmentOf(table, column) }}
                    className="px-2.5 py-1.5 font-semibold"
                  >
                    <RichText text={rows[0]?.[column] || `Header ${column + 1}`} />
                  </th>
                ))}
              </tr>
            </thead>
          )}
          <tbody className={classNames("border-b-2 border-ink", !hasHeader && "border-t-2")}>
            {body.map((row, index) => (
              <tr key={index}>
                {columns.map((column) => (
                  <td
                    key={column}
                    style={{ textAlign: alignmentOf(table, column) }}
                    className="h-7 px-2.5 py-1 align-top"
                  >
                    <RichText text={row[column] ?? ""} />
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
      {table.caption && (
        <div className="w-full text-center text-soft">
          <RichText text={table.caption} />
        </div>
      )}
    </div>
  );
}

/**
 * The keys are exactly the three values that alignmentOf returns. A stored "c" has become "center"
 * and an unknown or absent value "left" before the lookup, so an icon is found for each column.
 */
const ALIGNMENT_ICONS = { left: AlignLeft, center: AlignCenter, right: AlignRight };

/**
 * Lays all rows, the header included, into one tbody, so that the index in the map is the same
 * index that withCell, withCells and withoutRow expect. The delete buttons at the side map over
 * the same rows and rely on the same numbering.
 */
function TableEditor({ id, table, autoFocus }: { id: string; table: TableContent; autoFocus: boolean }) {
  const { objects } = useCanvas();
  const rows = rowsOf(table);
  const columns = columnsOf(table);
  const hasHeader = hasHeaderRow(table);
  // Used for text that is typed or pasted: cells, caption and label. A patch names only what
  // changes, so typing a caption sends the caption and no rows.
  const type = (patch: TableContent): void => objects.editContent(id, patch);
  // Used by the buttons that change the table's shape or alignment. The patch can be empty, as
  // when withoutRow is asked to remove the last remaining row.
  const rebuild = (patch: TableContent): void => objects.patchContent(id, patch, true);
  return (
    <div className="flex flex-col gap-2">
      <div className="flex flex-wrap items-center gap-1">
        <Badge />
        <Button
          small
          look="quiet"
          icon={Plus}
          data-tip="Add Column"
          onClick={() => rebuild(withColumn(table))}
        >
          Col
        </Button>
        <Button small look="quiet" icon={Plus} data-tip="Add Row" onClick={() => rebuild(withRow(table))}>
          Row
        </Button>
        <span className="flex-1" />
        <Button small onClick={() => objects.toggleEditing(id, false)}>
          Done
        </Button>
      </div>
      {/* The rows' buttons stand beside the table, so that Tab goes from cell to cell. */}
      <div className="flex items-end gap-1">
        <div className="min-w-0 flex-1 overflow-x-auto">
          <table className="w-full border-separate border-spacing-1">
            <thead>
              <tr>
                {columns.map((column) => {
                  // One click moves the column from left to center, from center to right, and from
                  // right back to left. The button for deleting is left out when a single column
                  // remains, in line with withoutColumn, which refuses to remove the last one.
                  const alignment = alignmentOf(table, column);
                  return (
                    <th key={column} className="font-normal">
                      <span className="flex items-center justify-center">
                        <IconButton
                          small
                          icon={ALIGNMENT_ICONS[alignment]}
                          label={`Alignment: ${alignment} (click to cycle)`}
                          onClick={() => rebuild(withNextAlignment(table, column))}
                        />
                        {columns.length > 1 && (
                          <IconButton
                            small
                            icon={Trash2}
                            label="Delete Column"
                            onClick={() => rebuild(withoutColumn(table, column))}
                          />
                        )}
                      </span>
                    </th>
                  );
                })}
              </tr>
            </thead>
            <tbody>
              {rows.map((row, index) => {
                // This follows the row count as well as the hasHeader field: once a table of two
                // rows loses one, the row that is left counts as an ordinary row and loses the
                // bold face and the "Header 1" placeholder.
                const isHeader = hasHeader && index === 0;
                return (
                  <tr key={index}>
                    {columns.map((column) => (
                      <td key={column}>
                        <TextField
                          label={`Row ${index + 1}, column ${column + 1}`}
                          hideLabel
                          autoFocus={autoFocus && index === 0 && column === 0}
                          onFocus={selectSample}
                          value={row[column] ?? ""}
                          placeholder={isHeader ? `Header ${column + 1}` : "—"}
                          onChange={(event) => type(withCell(table, index, column, event.target.value))}
                          onPaste={(event) => {
                            // Only text with at least two lines and two tab-separated columns of
                            // equal count is taken as cells. For anything else cellsIn answers
                            // null, and the early return leaves the browser to paste the text into
                            // this one field.
                            const cells = cellsIn(event.clipboardData.getData("text/plain"));
                            if (!cells) return;
                            // Without this the browser would also insert the raw text, tabs
                            // included, into the focused field.
                            event.preventDefault();
                            // The focused cell is the top left corner of what is pasted. Two by
                            // two cells put at row index 2, column index 1 of a table with three
                            // rows and two columns make it four rows by three columns; cells
                            // outside the pasted area keep their text.
                            type(withCells(table, index, column, cells));
                          }}
                          style={{ textAlign: alignmentOf(table, column) }}
                          className={isHeader ? "min-w-20 font-semibold" : "min-w-20"}
                        />
                      </td>
                    ))}
                  </tr>
                );
              })}
            </tbody>
          </table>
        </div>
        {rows.length > 1 && (
          <div className="flex flex-col gap-1 py-1">
            {rows.map((_, index) => (
              <div key={index} className="flex h-8 items-center pointer-coarse:h-10">
                <IconButton
                  small
                  icon={Trash2}
                  label={hasHeader && index === 0 ? "Delete Header Row" : "Delete Row"}
                  onClick={() => rebuild(withoutRow(table, index))}
                />
              </div>
            ))}
          </div>
        )}
      </div>
      <div className="flex flex-wrap gap-1 *:first:grow *:last:w-36">
        <TextField
          label="Table caption"
          hideLabel
          placeholder="Table caption..."
          value={table.caption ?? ""}
          onChange={(event) => type({ caption: event.target.value })}
        />
        <TextField
          label="LaTeX label"
          hideLabel
          placeholder="tab:label"
          value={table.label ?? ""}
          onChange={(event) => type({ label: event.target.value })}
          className="font-mono"
        />
      </div>
    </div>
  );
}
