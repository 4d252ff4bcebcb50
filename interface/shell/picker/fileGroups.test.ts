/*
 * Checks the helpers that turn a file tree into the picker's list: first the order of the folder
 * groups, then the chain from flattening through the endings to the typed filter.
 */
import { expect, it } from "vitest";
import type { FileTreeNode } from "../../../bridge/files";
import { documentKinds, type DocumentKind } from "./documentKinds";
import { filesOfKind, flatFiles, groupByFolder, matchingFiles } from "./fileGroups";

function file(path: string): FileTreeNode {
  return { name: path.split("/").at(-1) ?? "", path, type: "file", isDir: false, size: 1 };
}

it("puts the project's own folders between its root and the assistant's output", () => {
  const files = [
    "C:/p/ai_workspace/reports/r.pdf",
    "C:/p/literature/papers/a.pdf",
    "C:/p/paper.pdf",
    "/else/x.pdf",
  ];
  // The project path has backslashes and a slash at its end while the files use forward slashes,
  // yet they must match. "/else/x.pdf" lies outside the project and keeps its full folder as
  // label.
  expect(groupByFolder(files.map(file), "C:\\p\\").map((group) => group.label)).toEqual([
    "project root",
    "/else",
    "literature/papers",
    "ai_workspace/reports",
  ]);
});

it.each<[DocumentKind, string, string[]]>([
  ["markdown", "", ["Notes.MD", "notes.markdown"]],
  ["pdf", "", ["a.pdf"]],
  ["pdf", " ERS ", ["a.pdf"]],
  ["code", "", ["Dockerfile"]],
])("finds %s files for %j", (kind, typed, expected) => {
  // " ERS " finds a.pdf only through this folder's name, after trimming and ignoring case.
  const folder: FileTreeNode = { ...file("/p/papers"), type: "folder", children: [file("/p/papers/a.pdf")] };
  const others = ["/p/Notes.MD", "/p/notes.markdown", "/p/paper.pdf.bak", "/p/Dockerfile"].map(file);
  const found = matchingFiles(
    filesOfKind(flatFiles([folder, ...others]), documentKinds[kind].extensions),
    typed,
  );
  // Sorts by character code, so capitals come first in the expected names.
  expect(found.map((file) => file.name).toSorted()).toEqual(expected);
});
