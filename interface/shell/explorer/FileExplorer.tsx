/*
 * Shows the project folder as a tree that can be used by pointer, keyboard and menu.
 * useProjectTree supplies the nodes, rowsOf flattens them with the set of open folders into rows,
 * and a virtual list draws them. Focus, renaming, cutting and the drop target are held as paths,
 * so they still fit after the tree is read again. Changes go through fileActions to the host,
 * followed by a reload, and are not applied to the nodes here. DOM focus stays on the tree
 * element, except while another control such as the rename field has it.
 */
import { FolderOpen, FolderX } from "lucide-react";
import { useMemo, useRef, useState, type DragEvent } from "react";
import { VList, type VListHandle } from "virtua";
import type { FileTreeNode } from "../../../bridge/files";
import { fileAddress } from "../../../bridge/rules/fileAddress";
import { baseName, extensionOf, folderOf } from "../../../bridge/rules/paths";
import { copyText, pasteKeyLabel } from "../../shared/clipboard/clipboard";
import { Button } from "../../shared/controls";
import { revealFile } from "../../shared/files/reveal";
import { MenuArea, type MenuEntry } from "../../shared/menus";
import { notice } from "../../shared/notices";
import { EmptyState } from "../../shared/status";
import { isAtOrBelow } from "../tabs/followFile";
import { ExplorerNode } from "./ExplorerNode";
import { deleteFile, moveFile, renameFile } from "./fileActions";
import { rowsOf } from "./rows";
import { useProjectTree } from "./useProjectTree";
import { useTreeKeys } from "./useTreeKeys";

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

/**
 * Must equal the h-[26px] of ExplorerNode: the list places its rows by this number, and the page
 * step of the keyboard is worked out from it.
 */
const ROW_HEIGHT = 26;
/**
 * A type of our own, so that a drop can be told from dragged text, links or files of other
 * programs.
 */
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
  const [cut, setCut] = useState<string | null>(null);
  const [dropTarget, setDropTarget] = useState<string | null>(null);
  // A ref and not state: nothing is drawn from it, and the drag handlers need its value at once.
  const dragged = useRef<string | null>(null);
  const list = useRef<VListHandle>(null);
  const tree = useRef<HTMLDivElement>(null);

  const rows = useMemo(() => rowsOf(nodes ?? [], openFolders), [nodes, openFolders]);
  // findIndex gives -1 when nothing is focused or the focused path is gone or hidden in a closed
  // folder; Math.max turns that into the first row.
  const focusedIndex = Math.max(
    0,
    rows.findIndex((row) => row.node.path === focused),
  );

  // Switches the folder unless the caller says which way; rename passes true to make sure that it
  // is open.
  function toggle(path: string, open = !openFolders.has(path)): void {
    // A copy, because React compares by identity and would skip the update if the same set were
    // changed in place.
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
    // An index before the first or after the last row finds nothing, so callers may step past the
    // ends.
    const row = rows[index];
    if (!row) return;
    setFocused(row.node.path);
    // The row may lie outside the part that the virtual list has drawn, so the list has to scroll
    // and not the element.
    list.current?.scrollToIndex(index, { align: "nearest" });
  }

  async function rename(node: FileTreeNode, name: string): Promise<void> {
    setRenaming(null);
    // The rename field disappears and would take the focus with it; the tree needs it back for the
    // next key press.
    tree.current?.focus();
    const path = await renameFile(node, name);
    if (path) {
      setFocused(path);
      // Open folders are remembered by path, so a renamed folder would close unless its new path
      // is added.
      if (openFolders.has(node.path)) toggle(path, true);
    }
    // Runs after a failed rename too, so the tree shows what is really on the disk.
    await reload();
  }

  async function remove(node: FileTreeNode): Promise<void> {
    const index = rows.findIndex((row) => row.node === node);
    // Skips what goes away with a folder. With the rows a, a/x and b, removing a passes over a/x
    // and finds b.
    const next = rows.find((row, place) => place > index && !isAtOrBelow(row.node.path, node.path));
    // Without a following row the focus goes to the one above. If the only row is removed,
    // rows[-1] is undefined and the focus becomes null.
    if (await deleteFile(node)) setFocused((next ?? rows[index - 1])?.node.path ?? null);
    await reload();
  }

  /** For the keyboard what dragging is for the pointer. */
  function cutOut(node: FileTreeNode): void {
    setCut(node.path);
    notice(`Go to a folder and press ${pasteKeyLabel} to move "${node.name}" there.`);
  }

  async function paste(node: FileTreeNode): Promise<void> {
    if (cut === null) return;
    // Cleared before the move is awaited, so pressing the keys again meanwhile does not start a
    // second move.
    setCut(null);
    // On a file the target is the folder that holds it, so pasting beside a file works too.
    const path = await moveFile(cut, node.type === "folder" ? node.path : folderOf(node.path));
    if (path) await reload();
  }

  async function drop(event: DragEvent, folder: string): Promise<void> {
    // Gives an empty string when the drag carries no data of this type.
    const path = event.dataTransfer.getData(FILE_DATA);
    setDropTarget(null);
    // Other files and other windows' drops are not the explorer's.
    if (path !== "" && path === dragged.current && (await moveFile(path, folder))) await reload();
  }

  // A press focuses its row in the capture phase, so by the time the menu asks for its entries the
  // focused row is the pressed one.
  function entriesFor(node: FileTreeNode | undefined): MenuEntry[] {
    if (!node) return [];
    // The type is tested as well, since a folder may also have a name that ends in ".pdf".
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

  // These commands call the same functions as the menu, so the key hints shown there must match
  // the keys listed here.
  const onKeyDown = useTreeKeys(rows, focusedIndex, {
    focusRow,
    toggle,
    activate,
    commands: {
      F2: (node) => setRenaming(node.path),
      Delete: (node) => void remove(node),
      "Control+x": cutOut,
      "Control+v": (node) => void paste(node),
    },
  });

  function onDragStart(event: DragEvent, node: FileTreeNode): void {
    // Remembered here and also written into the event: drop compares the two, and they agree only
    // for a drag that began in this explorer.
    dragged.current = node.path;
    event.dataTransfer.effectAllowed = "copyMove";
    event.dataTransfer.setData(FILE_DATA, node.path);
    event.dataTransfer.setData("text/plain", node.path);
    // By this the assistant knows it as a file. The browser would take a "file:" address out.
    event.dataTransfer.setData("text/uri-list", fileAddress(node.path));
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
  // Only a tree that has been read can be empty. While nodes is still null this is skipped, and
  // the tree below is drawn without rows and marked busy.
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
        onKeyDown={(event) => {
          // A height of 520 holds 20 rows and gives a step of 19, which leaves one row in view for
          // orientation. A very low pane still gives 1.
          const height = event.currentTarget.clientHeight;
          // While a name is typed the keys belong to the rename field; Delete would otherwise
          // remove the file.
          if (!renaming) onKeyDown(event, Math.max(1, Math.floor(height / ROW_HEIGHT) - 1));
        }}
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
              isCut={cut === row.node.path}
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
                // A drag that is cancelled ends here without a drop, so the mark on the target
                // must be cleared here as well.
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
