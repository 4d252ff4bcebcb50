import type { FileTreeNode } from "../../../bridge/files";
import { folderOf, relativeTo } from "../../../bridge/rules/paths";
import { projectFolders } from "../../../bridge/rules/projectLayout";

export interface FileGroup {
  /** The folder relative to the project, or "project root". */
  label: string;
  files: FileTreeNode[];
}

const ROOT = "project root";
const byText = new Intl.Collator(undefined, { numeric: true });

/** All files of a tree, depth first. */
export function flatFiles(nodes: FileTreeNode[]): FileTreeNode[] {
  const files: FileTreeNode[] = [];
  const add = (level: FileTreeNode[]): void => {
    for (const node of level) {
      if (node.type === "folder") add(node.children ?? []);
      else files.push(node);
    }
  };
  add(nodes);
  return files;
}

/** The files with one of the endings, by name. */
export function filesOfKind(files: FileTreeNode[], extensions: readonly string[]): FileTreeNode[] {
  return files
    .filter((file) => extensions.includes(file.name.toLowerCase().split(".").at(-1) ?? ""))
    .toSorted((a, b) => byText.compare(a.name, b.name));
}

/** Those whose name or path holds what was typed. */
export function matchingFiles(files: FileTreeNode[], typed: string): FileTreeNode[] {
  const filter = typed.trim().toLowerCase();
  return filter === "" ? files : files.filter((file) => file.path.toLowerCase().includes(filter));
}

/** Files by folder: the project's root first, what the assistant made last. */
export function groupByFolder(files: FileTreeNode[], projectPath: string): FileGroup[] {
  const groups = new Map<string, FileTreeNode[]>();
  for (const file of files) {
    const label = folderOf(relativeTo(projectPath, file.path) ?? file.path) || ROOT;
    groups.set(label, [...(groups.get(label) ?? []), file]);
  }
  return [...groups]
    .map(([label, files]) => ({ label, files }))
    .toSorted((a, b) => rank(a.label) - rank(b.label) || byText.compare(a.label, b.label));
}

function rank(label: string): number {
  if (label === ROOT) return 0;
  return `${label}/`.startsWith(`${projectFolders.workspace}/`) ? 2 : 1;
}
