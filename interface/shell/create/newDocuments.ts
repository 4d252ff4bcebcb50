/*
 * Holds what sets the creatable file kinds apart: folder, ending and first text. createDocument
 * reads an entry, names the file with fileNameFor and then calls content with the title and the
 * stem of that name.
 */
import { safeFileName } from "../../../bridge/rules/fileNames";
import { defaultFolderForKind } from "../../../bridge/rules/projectLayout";
import { newIpynbNotebook } from "../../code";
import { latexTitle } from "./latexTitle";

export type NewFileKind = "latex" | "code" | "jupyter" | "markdown";

interface NewFileInfo {
  folder: string;
  extension: string;
  /** What the new file holds, from the typed title and its own name without the ending. */
  content(title: string, stem: string): string;
}

export const newFiles: Record<NewFileKind, NewFileInfo> = {
  latex: {
    folder: defaultFolderForKind.latex,
    extension: ".tex",
    // Escaping matters here, as a bare % would comment out the closing brace: "50% done" becomes
    // \title{50\% done}. The empty last entry ends the file with a line break.
    content: (title) =>
      [
        "\\documentclass{article}",
        "\\usepackage{amsmath}",
        `\\title{${latexTitle(title)}}`,
        "\\begin{document}",
        "\\maketitle",
        "\\section{Introduction}",
        "Write your introduction here.",
        "\\end{document}",
        "",
      ].join("\n"),
  },
  code: {
    folder: defaultFolderForKind.code,
    extension: ".py",
    content: (title) => `# ${title}\nimport numpy as np\nimport matplotlib.pyplot as plt\n\n`,
  },
  jupyter: {
    folder: defaultFolderForKind.jupyter,
    extension: ".ipynb",
    content: (_title, stem) => newIpynbNotebook(stem),
  },
  markdown: {
    folder: defaultFolderForKind.markdown,
    extension: ".md",
    content: (title) =>
      `# ${title}\n\nCreated on ${new Date().toLocaleDateString()}\n\nStart writing your notes here...`,
  },
};

/** A title as a file name with the kind's ending, which stays inside its folder. */
export function fileNameFor(title: string, extension: string): string {
  // Only the title is lowercased, so the extension must be passed in lower case.
  const hasEnding = title.toLowerCase().endsWith(extension);
  const stem = hasEnding ? title.slice(0, -extension.length) : title;
  // An ending that was typed keeps its case and is not doubled: "Paper.TEX" stays so, while "fit
  // v1.2" becomes "fit v1.2.py".
  return safeFileName(stem, "Untitled") + (hasEnding ? title.slice(-extension.length) : extension);
}
