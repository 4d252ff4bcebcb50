import type { FileTreeNode } from "../../../bridge/files";

/** One line of the explorer: a node with its depth, from 0. */
export interface ExplorerRow {
  node: FileTreeNode;
  depth: number;
  isOpen: boolean;
}

/** The lines that are shown while these folders are open. Costs only what is shown. */
export function rowsOf(nodes: FileTreeNode[], openFolders: ReadonlySet<string>): ExplorerRow[] {
  const rows: ExplorerRow[] = [];
  const add = (level: FileTreeNode[], depth: number): void => {
    for (const node of level) {
      const isOpen = node.type === "folder" && openFolders.has(node.path);
      rows.push({ node, depth, isOpen });
      if (isOpen) add(node.children ?? [], depth + 1);
    }
  };
  add(nodes, 0);
  return rows;
}

/** The row that contains the one at `index`, or -1 for a top-level row. */
export function parentIndex(rows: ExplorerRow[], index: number): number {
  const depth = rows[index]?.depth ?? 0;
  return rows.findLastIndex((row, place) => place < index && row.depth < depth);
}

/** The next row after `index` whose name begins with what was typed, going round at the end. */
export function rowStartingWith(rows: ExplorerRow[], index: number, typed: string): number {
  const start = typed.toLowerCase();
  // One letter goes on to the next match; more letters may still fit the present row.
  const first = typed.length === 1 ? index + 1 : index;
  for (let step = 0; step < rows.length; step += 1) {
    const place = (Math.max(0, first) + step) % rows.length;
    if (rows[place]?.node.name.toLowerCase().startsWith(start)) return place;
  }
  return -1;
}

/** The workspace's own folder changes all the time; nobody looks for that in the explorer. */
export function isIgnoredChange(filename: string | undefined): boolean {
  return (
    filename !== undefined && (filename.startsWith("ai_workspace") || /ai_workspace[/\\]/.test(filename))
  );
}
