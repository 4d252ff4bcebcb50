/*
 * Feeds a file switcher: opening the list starts a search of the project, and picking, browsing or
 * creating can each end in a `workspace:open-file` window event that carries a path and a title.
 * The file itself is not loaded here; that is left to whoever listens for the event. The state
 * holds the files found last and whether the list shows.
 */
import { useCallback, useEffect, useState } from "react";
import { baseName, joinPath } from "../../../../bridge/rules/paths";
import { bridge } from "../../../shared/bridge/bridge";
import { promptText } from "../../../shared/dialogs";
import type { SwitcherFile } from "../../../shared/editor";
import { notice } from "../../../shared/notices";
import { codeFilesOf, searchRoot } from "./projectFiles";

const PYTHON_START = "import numpy as np\nimport matplotlib.pyplot as plt\n\n";

/** The list of the project's code files, and the ways to open another one. */
export function useFileSwitcher(projectDir: string | undefined, filePath: string | undefined) {
  const [files, setFiles] = useState<SwitcherFile[]>([]);
  const [isOpen, setIsOpen] = useState(false);

  const discover = useCallback(async () => {
    const root = searchRoot(projectDir, filePath);
    const list = bridge().listRecursiveFiles;
    // Without a root, or with a host that cannot list files, the previous list stays as it was. A
    // failed search leaves it alone too.
    if (!root || !list) return;
    const answer = await list(root);
    if (answer.success) setFiles(codeFilesOf(root, answer.files, filePath));
    else console.warn("[CodeEditorPane] file discovery failed:", answer.error);
  }, [projectDir, filePath]);
  // `discover` changes with the project and the file, so a list that is open at that moment is
  // searched anew.
  useEffect(() => {
    if (isOpen) void discover();
  }, [isOpen, discover]);

  function open(path: string, title: string): void {
    setIsOpen(false);
    window.dispatchEvent(new CustomEvent("workspace:open-file", { detail: { path, title } }));
  }

  async function browse(): Promise<void> {
    setIsOpen(false);
    const path = await bridge().selectFile?.();
    if (path) open(path, baseName(path));
  }

  async function create(): Promise<void> {
    setIsOpen(false);
    const name = await promptText("New file name (e.g. experiment.py)");
    const { fileExists, writeFile } = bridge();
    if (!name || !writeFile) return;
    const path = joinPath(projectDir ?? ".", name);
    // Asked before the write, which would put the starting text at that path.
    if (await fileExists?.(path)) return notice(`"${name}" already exists.`);
    const answer = await writeFile(path, name.endsWith(".py") ? PYTHON_START : "");
    if (answer.success) open(path, baseName(path));
    else notice(`Could not create the file: ${answer.error || "unknown error"}`);
  }

  return { files, isOpen, setIsOpen, open, browse, create };
}
