/*
 * Checks how the tree is flattened into rows, how a parent row and a typed name are found, and
 * which disk changes are passed over. The cases share one small tree and build their rows from it
 * with different sets of open folders.
 */
import { describe, expect, it } from "vitest";
import type { FileTreeNode } from "../../../bridge/files";
import { isIgnoredChange, parentIndex, rowsOf, rowStartingWith } from "./rows";

function folder(path: string, children: FileTreeNode[]): FileTreeNode {
  return { name: path.split("/").at(-1) ?? "", path, type: "folder", isDir: true, size: 0, children };
}

function file(path: string): FileTreeNode {
  return { name: path.split("/").at(-1) ?? "", path, type: "file", isDir: false, size: 1 };
}

const tree = [
  folder("/p/code", [folder("/p/code/lib", [file("/p/code/lib/a.py")]), file("/p/code/main.py")]),
  file("/p/cite.bib"),
];

describe("the explorer's rows", () => {
  it("show only what lies in open folders", () => {
    const shown = (open: string[]): string[] =>
      rowsOf(tree, new Set(open)).map((row) => `${row.depth} ${row.node.name}`);
    expect(shown([])).toEqual(["0 code", "0 cite.bib"]);
    expect(shown(["/p/code"])).toEqual(["0 code", "1 lib", "1 main.py", "0 cite.bib"]);
    // An open folder inside a closed one adds nothing, since the walk does not go into the closed
    // parent.
    expect(shown(["/p/code/lib"])).toEqual(["0 code", "0 cite.bib"]);
  });

  it("find the folder around a row", () => {
    const rows = rowsOf(tree, new Set(["/p/code", "/p/code/lib"]));
    // The rows are code, lib, a.py, main.py, cite.bib with depths 0, 1, 2, 1, 0; main.py skips
    // a.py and lib to reach code.
    expect(rows.map((_row, index) => parentIndex(rows, index))).toEqual([-1, 0, 1, 0, -1]);
  });

  it("are found by the letters typed", () => {
    const rows = rowsOf(tree, new Set());
    expect(rowStartingWith(rows, 0, "c")).toBe(1);
    // From the last of two rows the search starts at (1 + 1) % 2 = 0, so it wraps to code.
    expect(rowStartingWith(rows, 1, "c")).toBe(0);
    expect(rowStartingWith(rows, 0, "ci")).toBe(1);
    expect(rowStartingWith(rows, 0, "x")).toBe(-1);
  });
});

it.each([
  ["ai_workspace/plots/fig1.png", true],
  ["ai_workspace\\log.txt", true],
  ["ai_workspace_old/x", true],
  ["latex/main.tex", false],
  [undefined, false],
])("a change of %s is ignored: %s", (filename, expected) => {
  expect(isIgnoredChange(filename)).toBe(expected);
});
