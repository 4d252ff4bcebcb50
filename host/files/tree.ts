import { statSync } from "node:fs";
import { readdir, stat } from "node:fs/promises";
import path from "node:path";
import type { FileTreeNode } from "../../bridge/files";
import { HALF_WRITTEN } from "./writeWhole";

const LEFT_OUT = new Set([
  ".git",
  ".hg",
  ".svn",
  "node_modules",
  "__pycache__",
  ".venv",
  "venv",
  ".ipynb_checkpoints",
  ".mypy_cache",
  ".pytest_cache",
  ".ruff_cache",
  ".cache",
  ".DS_Store",
  "Thumbs.db",
]);

/** The file by which a folder is known as a Python environment. */
export const ENVIRONMENT_MARK = "pyvenv.cfg";

const DEEPEST = 40;
const byName = new Intl.Collator("en", { numeric: true, sensitivity: "base" });

/** Version control, environments, caches and half-written files: nobody looks for them in a project. */
export function isLeftOut(name: string): boolean {
  return LEFT_OUT.has(name) || HALF_WRITTEN.test(name);
}

/** A folder's whole tree in display order: folders first, then names as people count them. */
export async function readTree(folder: string): Promise<FileTreeNode[]> {
  return readLevel(path.resolve(folder).replaceAll("\\", "/"), 0);
}

async function readLevel(folder: string, depth: number): Promise<FileTreeNode[]> {
  const entries = (await readdir(folder, { withFileTypes: true })).filter((entry) => !isLeftOut(entry.name));
  const nodes = await Promise.all(
    entries.map(async (entry): Promise<FileTreeNode | null> => {
      const full = folder === "/" ? `/${entry.name}` : `${folder}/${entry.name}`;
      // A linked folder is shown but not walked: it may lead back up or out of the project.
      if (entry.isSymbolicLink()) {
        const about = await stat(full).catch(() => null);
        return (
          about && (about.isDirectory() ? branch(entry.name, full, []) : leaf(entry.name, full, about.size))
        );
      }
      if (!entry.isDirectory()) return leaf(entry.name, full, sizeOf(full));
      if (depth >= DEEPEST) return branch(entry.name, full, []);
      const children = await readLevel(full, depth + 1).catch(() => [] as FileTreeNode[]);
      return isEnvironment(children) ? null : branch(entry.name, full, children);
    }),
  );
  return nodes.filter((node) => node !== null).toSorted(inDisplayOrder);
}

function inDisplayOrder(a: FileTreeNode, b: FileTreeNode): number {
  if (a.isDir !== b.isDir) return a.isDir ? -1 : 1;
  return byName.compare(a.name, b.name) || (a.name < b.name ? -1 : 1);
}

/** Asks at once: for many thousand files, waiting for each answer would take several times as long. */
function sizeOf(file: string): number {
  try {
    return statSync(file, { throwIfNoEntry: false })?.size ?? 0;
  } catch {
    return 0;
  }
}

function leaf(name: string, full: string, size: number): FileTreeNode {
  return { name, path: full, type: "file", isDir: false, size };
}

function branch(name: string, full: string, children: FileTreeNode[]): FileTreeNode {
  return { name, path: full, type: "folder", isDir: true, size: 0, children };
}

function isEnvironment(children: FileTreeNode[]): boolean {
  return children.some((child) => child.name === ENVIRONMENT_MARK);
}

/** Every file below a tree's nodes. */
export function* filesOf(nodes: FileTreeNode[]): Generator<FileTreeNode> {
  for (const node of nodes) {
    if (node.isDir) yield* filesOf(node.children ?? []);
    else yield node;
  }
}
