/*
 * Packs a small tree, sends it through JSON and expects an equal tree back, with awkward names and
 * an empty folder.
 */
import { expect, it } from "vitest";
import type { FileTreeNode } from "../files";
import { packTree, unpackTree } from "./packedTree";

const file = (path: string): FileTreeNode => ({
  name: path.slice(path.lastIndexOf("/") + 1),
  path,
  type: "file",
  isDir: false,
  size: path.length,
});
const folder = (path: string, children: FileTreeNode[]): FileTreeNode => ({
  ...file(path),
  type: "folder",
  isDir: true,
  size: 0,
  children,
});

it.each(["/p", "/"])("brings the tree of %s over as it was, whatever its names", (root) => {
  // Under "/" the root adds no second slash.
  const at = (name: string): string => (root === "/" ? `/${name}` : `${root}/${name}`);
  const tree = [
    folder(at("a"), [folder(at("a/empty"), []), file(at('a/a "new"\nline'))]),
    folder(at("7"), [file(at("7/#1 100%.md"))]),
    file(at("12")),
  ];
  // The comparison reads the children, so folders unpacked on demand are checked too.
  expect(unpackTree(JSON.parse(JSON.stringify(packTree(root, tree))))).toEqual(tree);
  expect(unpackTree(packTree(root, []))).toEqual([]);
});
