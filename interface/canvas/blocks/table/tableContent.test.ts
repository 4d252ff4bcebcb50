/*
 * Checks the pure helpers behind the table block on small literal tables, comparing the patches
 * they return.
 */
import { describe, expect, it } from "vitest";
import {
  alignmentOf,
  hasHeaderRow,
  cellsIn,
  withCell,
  withCells,
  withColumn,
  withNextAlignment,
  withoutColumn,
  withoutRow,
} from "./tableContent";

/**
 * Uneven on purpose of the checks below: the second row lacks a cell, and the single alignment
 * uses the short form, so column 0 reads as center and column 1 as left.
 */
const table = { rows: [["H1", "H2"], ["a"], ["b", "c"]], colAlignments: ["c"] };

describe("a table block", () => {
  it("fills a short row when a cell of it is typed", () => {
    expect(withCell(table, 1, 1, "x").rows).toEqual([
      ["H1", "H2"],
      ["a", "x"],
      ["b", "c"],
    ]);
  });

  it("keeps every alignment when a column comes or goes", () => {
    expect(withColumn(table)).toEqual({
      rows: [
        ["H1", "H2", "Header 3"],
        ["a", "", ""],
        ["b", "c", ""],
      ],
      colAlignments: ["center", "left", "left"],
    });
    // The row ["a"] loses its only cell and stays as an empty row, so the row count does not
    // change.
    expect(withoutColumn(table, 0)).toEqual({ rows: [["H2"], [], ["c"]], colAlignments: ["left"] });
    expect(withNextAlignment(table, 0).colAlignments).toEqual(["right", "left"]);
    expect(alignmentOf(table, 5)).toBe("left");
  });

  it("takes a spreadsheet's cells, and no other text", () => {
    const cells = cellsIn("x\ty\r\n1\t2\r\n");
    expect(cells).toEqual([
      ["x", "y"],
      ["1", "2"],
    ]);
    expect(withCells(table, 2, 1, cells ?? []).rows).toEqual([
      ["H1", "H2", ""],
      ["a", "", ""],
      ["b", "x", "y"],
      ["", "1", "2"],
    ]);
    // Splitting at tabs gives two cells in the first line and three in the second, so the widths
    // differ.
    expect(cellsIn("\tif x:\n\t\treturn")).toBeNull();
    // Both lines have two cells here, but every first cell is empty, which marks indentation.
    expect(cellsIn("\ta\n\tb")).toBeNull();
    expect(cellsIn("one line\nanother")).toBeNull();
  });

  it("never loses its last row or column", () => {
    expect(withoutRow({ rows: [["a"]] }, 0)).toEqual({});
    expect(withoutColumn({ rows: [["a"], ["b"]] }, 0)).toEqual({});
    expect(hasHeaderRow({ rows: [["a"]] })).toBe(false);
  });
});
