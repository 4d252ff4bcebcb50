import { FolderOpen, FolderX } from "lucide-react";
import { useMemo, useRef, useState, type DragEvent, type KeyboardEvent } from "react";
import { VList, type VListHandle } from "virtua";
import type { FileTreeNode } from "../../../bridge/files";
import { fileAddress } from "../../../bridge/rules/fileAddress";
import { baseName, extensionOf } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { copyText } from "../../shared/clipboard/clipboard";
import { Button } from "../../shared/controls";
import { revealFile } from "../../shared/files/reveal";
import { MenuArea, type MenuEntry } from "../../shared/menus";
import { EmptyState } from "../../shared/status";
import { ExplorerNode } from "./ExplorerNode";
import { deleteFile, moveFile, renameFile } from "./fileActions";
import { parentIndex, rowsOf, rowStartingWith } from "./rows";
import { useProjectTree } from "./useProjectTree";

export interface FileExplorerProps {
  projectPath: string;
  projectId?: string;
  onOpenFile(node: FileTreeNode): void;
  onOpenExternal(url: string): void;
  /** Adds a file to what the assistant is asked about. */
  onAddToContext(node: FileTreeNode): void;
  /** Has a PDF of handwritten notes written as LaTeX. */
  onTranscribeHandwritten(path: string): void;
}

const ROW_HEIGHT = 26;
const TYPING_PAUSE = 700;
const FILE_DATA = "application/x-quillmar-file";

/** The tree of the project folder. It keeps no copy of any file: it asks the host and reads again. */
export function FileExplorer({
  projectPath,
  projectId,
  onOpenFile,
  onOpenExternal,
  onAddToContext,
  onTranscribeHandwritten,
}: FileExplorerProps) {
  const { nodes, isGone, statusOf, reload, retry } = useProjectTree(projectPath, projectId);
  const [openFolders, setOpenFolders] = useState<ReadonlySet<string>>(new Set());
  const [focused, setFocused] = useState<string | null>(null);
  const [renaming, setRenaming] = useState<string | null>(null);
  const [dropTarget, setDropTarget] = useState<string | null>(null);
  const dragged = useRef<string | null>(null);
  const list = useRef<VListHandle>(null);
  const tree = useRef<HTMLDivElement>(null);
  const typed = useRef({ text: "", at: 0 });

  const rows = useMemo(() => rowsOf(nodes ?? [], openFolders), [nodes, openFolders]);
  const focusedIndex = Math.max(
    0,
    rows.findIndex((row) => row.node.path === focused),
  );

  function toggle(path: string, open = !openFolders.has(path)): void {
    const next = new Set(openFolders);
    if (open) next.add(path);
    else next.delete(path);
    setOpenFolders(next);
  }

  function activate(node: FileTreeNode): void {
    if (node.type === "folder") toggle(node.path);
    else onOpenFile(node);
  }

  function focusRow(index: number): void {
    const row = rows[index];
    if (!row) return;
    setFocused(row.node.path);
    list.current?.scrollToIndex(index, { align: "nearest" });
  }

  async function rename(node: FileTreeNode, name: string): Promise<void> {
    setRenaming(null);
    tree.current?.focus();
    const path = await renameFile(node, name);
    if (path) {
      setFocused(path);
      if (openFolders.has(node.path)) toggle(path, true);
    }
    await reload();
  }

  async function remove(node: FileTreeNode): Promise<void> {
    await deleteFile(node);
    await reload();
  }

  async function drop(event: DragEvent, folder: string): Promise<void> {
    const path = event.dataTransfer.getData(FILE_DATA);
    setDropTarget(null);
    // Other files and other windows' drops are not the explorer's.
    if (path !== "" && path === dragged.current && (await moveFile(path, folder))) await reload();
  }

  function entriesFor(node: FileTreeNode | undefined): MenuEntry[] {
    if (!node) return [];
    const isPdf = node.type === "file" && extensionOf(node.name) === "pdf";
    return [
      { label: "Add to Research Context", onSelect: () => onAddToContext(node) },
      isPdf && {
        label: "Transcribe Handwritten Notes",
        onSelect: () => onTranscribeHandwritten(node.path),
      },
      "divider",
      { label: "Rename", hint: "F2", onSelect: () => setRenaming(node.path) },
      { label: "Copy Path", onSelect: () => void copyText(node.path) },
      { label: "Reveal in Explorer", onSelect: () => void revealFile(node.path) },
      "divider",
      { label: "Delete", hint: "Del", danger: true, onSelect: () => void remove(node) },
    ];
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (renaming || event.altKey || event.ctrlKey || event.metaKey) return;
    const row = rows[focusedIndex];
    if (!row) return;
    const { node, isOpen } = row;
    const isFolder = node.type === "folder";
    const page = Math.max(1, Math.floor((tree.current?.clientHeight ?? 0) / ROW_HEIGHT) - 1);
    const steps: Record<string, () => void> = {
      ArrowDown: () => focusRow(Math.min(rows.length - 1, focusedIndex + 1)),
      ArrowUp: () => focusRow(Math.max(0, focusedIndex - 1)),
      PageDown: () => focusRow(Math.min(rows.length - 1, focusedIndex + page)),
      PageUp: () => focusRow(Math.max(0, focusedIndex - page)),
      Home: () => focusRow(0),
      End: () => focusRow(rows.length - 1),
      ArrowRight: () =>
        isFolder && !isOpen ? toggle(node.path, true) : isOpen && focusRow(focusedIndex + 1),
      ArrowLeft: () => (isOpen ? toggle(node.path, false) : focusRow(parentIndex(rows, focusedIndex))),
      Enter: () => activate(node),
      " ": () => activate(node),
      F2: () => setRenaming(node.path),
      Delete: () => void remove(node),
    };
    const step = steps[event.key];
    if (step) step();
    else if (event.key.length === 1) {
      const now = Date.now();
      const text = now - typed.current.at < TYPING_PAUSE ? typed.current.text + event.key : event.key;
      typed.current = { text, at: now };
      focusRow(rowStartingWith(rows, focusedIndex, text));
    } else return;
    event.preventDefault();
  }

  function onDragStart(event: DragEvent, node: FileTreeNode): void {
    dragged.current = node.path;
    event.dataTransfer.effectAllowed = "copyMove";
    event.dataTransfer.setData(FILE_DATA, node.path);
    event.dataTransfer.setData("text/plain", node.path);
    // By this the assistant knows it as a file. The browser would take a "file:" address out.
    event.dataTransfer.setData("text/uri-list", fileAddress(node.path));
    const startDrag = bridge().startDrag;
    if (!startDrag || node.type === "folder") return;
    event.preventDefault();
    startDrag(node.path);
  }

  if (isGone) {
    return (
      <EmptyState
        tone="problem"
        icon={FolderX}
        title="The project's folder is not there"
        actions={<Button onClick={() => void retry()}>Try again</Button>}
      >
        It was moved, renamed or deleted, or its disk is not connected. “Projects” lets you choose where it is
        now.
      </EmptyState>
    );
  }
  if (nodes?.length === 0) {
    return (
      <EmptyState icon={FolderOpen} title="This folder is empty">
        What you create in {baseName(projectPath)} appears here.
      </EmptyState>
    );
  }
  return (
    <MenuArea entries={() => entriesFor(rows[focusedIndex]?.node)}>
      <div
        ref={tree}
        role="tree"
        aria-label="Files"
        aria-busy={nodes === null || undefined}
        aria-activedescendant={rows.length > 0 ? rowId(focusedIndex) : undefined}
        tabIndex={0}
        onKeyDown={onKeyDown}
        className="group/tree h-full min-h-0 outline-none"
      >
        <VList ref={list} itemSize={ROW_HEIGHT} data={rows} className="px-1">
          {(row, index) => (
            <ExplorerNode
              key={row.node.path}
              id={rowId(index)}
              row={row}
              isFocused={index === focusedIndex}
              isRenaming={renaming === row.node.path}
              isDropTarget={dropTarget === row.node.path}
              status={statusOf(row.node.path)}
              onPress={() => setFocused(row.node.path)}
              onActivate={() => activate(row.node)}
              onRename={(name) => void rename(row.node, name)}
              onCancelRename={() => {
                setRenaming(null);
                tree.current?.focus();
              }}
              onOpenExternal={onOpenExternal}
              onChanged={() => void reload()}
              onDragStart={(event) => onDragStart(event, row.node)}
              onDragEnd={() => {
                dragged.current = null;
                setDropTarget(null);
              }}
              onDragOver={() => dragged.current !== null && setDropTarget(row.node.path)}
              onDragLeave={() => setDropTarget((target) => (target === row.node.path ? null : target))}
              onDrop={(event) => void drop(event, row.node.path)}
            />
          )}
        </VList>
      </div>
    </MenuArea>
  );
}

function rowId(index: number): string {
  return `explorer-row-${index}`;
}
