import type { Outcome, Remover } from "./outcome";

/** One node of a folder's tree, already in display order. */
export interface FileTreeNode {
  name: string;
  /** Absolute, with "/" between segments. */
  path: string;
  type: "folder" | "file";
  isDir: boolean;
  /** In bytes; 0 for a folder. */
  size: number;
  /** Folders only. */
  children?: FileTreeNode[];
}

export interface FileFilter {
  name: string;
  /** Without the dot; "*" stands for any. */
  extensions: string[];
}

export interface OpenDialogOptions {
  title?: string;
  filters?: FileFilter[];
}

export interface SaveDialogOptions extends OpenDialogOptions {
  defaultPath?: string;
}

export interface FileChange {
  /** Relative to the watched folder; absent when many files changed at once. */
  filename?: string;
  path?: string;
}

export interface FileMatch {
  name: string;
  /** Relative to the project folder, with slashes. */
  path: string;
  abs: string;
}

export interface FolderListing {
  /** Absolute, links and ".." resolved. */
  path: string;
  parent: string | null;
  entries: { name: string; path: string; type: "folder" | "file" }[];
}

export interface FilesBridge {
  /** One level of any folder, for the choosers. "~" and an empty text mean the user's own folder. */
  listFolder(path: string): Promise<Outcome<FolderListing>>;
  readDirectory(folder: string): Promise<FileTreeNode[]>;
  listRecursiveFiles(folder: string): Promise<Outcome<{ files: string[] }>>;
  /** Null for what is missing, unreadable or not UTF-8 text: callers write the text back. */
  readFile(path: string): Promise<string | null>;
  /** Rejects with a message fit to show. Prefer `getFileUrl` and a fetch for large files. */
  readFileAsBase64(path: string): Promise<string>;
  /** Replaces the whole file; after a failure nothing was written. Writes to one path keep their order. */
  writeFile(path: string, text: string): Promise<Outcome>;
  /** The same for long files, from pieces that the page need not join. */
  writeFileBlob(path: string, content: Blob): Promise<Outcome>;
  /** Rejects on failure. */
  writeFileBase64(path: string, base64: string): Promise<void>;
  writeDataUrl(request: { filePath: string; dataUrl: string }): Promise<Outcome>;
  /** Rejects on failure. */
  saveFileData(projectId: string, fileName: string, text: string): Promise<string>;
  fileExists(path: string): Promise<boolean>;
  statFile(path: string): Promise<Outcome<{ mtime: number; size: number; isFile: boolean }>>;
  createFolder(parent: string, name: string): Promise<Outcome<{ path: string }>>;
  renameItem(path: string, newName: string): Promise<Outcome<{ path: string }>>;
  moveItem(path: string, folder: string): Promise<Outcome<{ path: string }>>;
  /** To the system's trash where there is one. */
  deleteItem(path: string): Promise<Outcome>;
  /** Watches this folder in place of the one watched before. */
  watchDirectory(folder: string): Promise<Outcome>;
  onFsChanged(callback: (event: string, change: FileChange) => void): Remover;
  startDrag(path: string): void;
  revealInExplorer(path: string): Promise<Outcome>;
  selectDirectory(options?: OpenDialogOptions): Promise<string | null>;
  selectFile(options?: OpenDialogOptions): Promise<string | null>;
  showSaveDialog(options?: SaveDialogOptions): Promise<string | null>;
  /** The address under which the page can show or fetch a file, from a path or an "app-file:" address. */
  getFileUrl(pathOrAddress: string): string;
  searchProjectFiles(request: {
    project_dir: string;
    query: string;
    limit: number;
  }): Promise<Outcome<{ files: FileMatch[]; matched: number; showing: number; truncated: boolean }>>;
  /** The path of a dropped or pasted file; a browser hides it, so the host keeps a copy. "" when that fails. */
  getPathForFile(file: File): Promise<string>;
  savePastedImage(projectId: string, dataUrl: string, extension: string): Promise<string>;
  /** The text of a whole PDF. */
  extractMarkdown(path: string): Promise<{ text?: string; error?: string }>;
  openFile(path: string): Promise<Outcome>;
  /** For paths that a model wrote: opens documents, never programs. */
  openLocalPath(path: string): Promise<Outcome>;
}
