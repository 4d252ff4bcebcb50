import { baseName, folderOf, pathKey } from "../../../../bridge/rules/paths";
import { scriptExtensions, type SwitcherFile } from "../../../shared/editor";

const EXCLUDED_FOLDERS = new Set(["node_modules", ".git", "dist", "__pycache__", ".venv", "venv"]);
const LISTED = new Set([...scriptExtensions, "html", "css", "md"]);

/** The project's code files for a list, the current one first. Paths come relative to the root. */
export function codeFilesOf(root: string, paths: readonly string[], current?: string): SwitcherFile[] {
  const files = new Map<string, SwitcherFile>();
  for (const relPath of paths.map((path) => path.replaceAll("\\", "/"))) {
    const segments = relPath.split("/");
    const name = segments.at(-1)!;
    if (
      !LISTED.has(name.split(".").at(-1)!.toLowerCase()) ||
      segments.some((segment) => EXCLUDED_FOLDERS.has(segment))
    )
      continue;
    const path = `${root}/${relPath}`;
    if (!files.has(pathKey(path))) files.set(pathKey(path), { name, path, relPath });
  }
  const all = [...files.values()];
  if (!current || files.has(pathKey(current))) return all;
  const name = baseName(current);
  return [{ name, path: current.replaceAll("\\", "/"), relPath: name }, ...all];
}

/** Where a pane looks for other files: its project, else the folder of its file. */
export function searchRoot(projectDir: string | undefined, filePath: string | undefined): string {
  return (projectDir ?? folderOf(filePath ?? "")).replaceAll("\\", "/").replace(/\/+$/, "");
}
