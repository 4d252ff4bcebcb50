import type { FileTreeNode } from "../files";

/**
 * How a folder's tree travels: each folder's content is one short text, and the page makes nodes of it
 * only when somebody looks into the folder. So a project of many thousand files costs what is shown.
 */
export interface PackedTree {
  /** The absolute path of the folder. */
  root: string;
  /** The root's content first. A name is followed by a file's size, or by ">" and the place of a folder's content. */
  contents: string[];
}

/** No file name contains it. */
const SEPARATOR = "/";
const FOLDER = ">";

export function packTree(root: string, nodes: FileTreeNode[]): PackedTree {
  const contents: string[] = [];
  const pack = (level: FileTreeNode[]): number => {
    const place = contents.push("") - 1;
    contents[place] = level
      .flatMap((node) => [node.name, node.isDir ? FOLDER + pack(node.children ?? []) : node.size])
      .join(SEPARATOR);
    return place;
  };
  pack(nodes);
  return { root: root.replaceAll("\\", "/"), contents };
}

export function unpackTree({ root, contents }: PackedTree): FileTreeNode[] {
  const unpack = (place: number, folder: string): FileTreeNode[] => {
    const parts = (contents[place] ?? "").split(SEPARATOR);
    const nodes: FileTreeNode[] = [];
    for (let at = 0; at + 1 < parts.length; at += 2) {
      const [name, about] = [parts[at]!, parts[at + 1]!];
      const path = `${folder}/${name}`;
      if (!about.startsWith(FOLDER)) {
        nodes.push({ name, path, type: "file", isDir: false, size: Number(about) });
      } else {
        let children: FileTreeNode[] | undefined;
        nodes.push({
          name,
          path,
          type: "folder",
          isDir: true,
          size: 0,
          get children() {
            return (children ??= unpack(Number(about.slice(FOLDER.length)), path));
          },
        });
      }
    }
    return nodes;
  };
  return unpack(0, root.replace(/\/$/, ""));
}
