/*
 * Draws one row of the file tree and reports what the user does with it. The row keeps no state
 * but whether the pointer is over it; focus, renaming, cutting and dropping come in as props, and
 * presses, names and drags go out through callbacks. Folders differ from files in that they accept
 * drops, show a count of their children and offer the import panel.
 */
import { ChevronDown, ChevronRight, FileText } from "lucide-react";
import { useState, type DragEvent } from "react";
import { isPrivateRelativePath } from "../../../bridge/rules/paths";
import { classNames } from "../../shared/controls";
import { TexGlyph } from "../../shared/icons/TexGlyph";
import { FolderImportPopover } from "./FolderImportPopover";
import { folderStyle, privateFolderStyle } from "./folderStyle";
import { InlineRename } from "./InlineRename";
import type { ExplorerRow } from "./rows";

const PRIVATE_TIP =
  "Private: files here stay on this PC. The assistant never reads, searches or indexes them, and they are never sent to a model or to your tablet.";

interface ExplorerNodeProps {
  /**
   * The tree's aria-activedescendant names the focused row by this id, so both must be built the
   * same way.
   */
  id: string;
  row: ExplorerRow;
  isFocused: boolean;
  isRenaming: boolean;
  /** Waits to be put into another folder. */
  isCut: boolean;
  isDropTarget: boolean;
  /**
   * Undefined means no dot. The test is for undefined, so even an empty string would show one.
   */
  status?: string;
  /** Before anything else that a press does. */
  onPress(): void;
  onActivate(): void;
  onRename(name: string): void;
  onCancelRename(): void;
  onOpenExternal(url: string): void;
  /** The folder may hold something new. */
  onChanged(): void;
  onDragStart(event: DragEvent): void;
  onDragEnd(): void;
  onDragOver(): void;
  onDragLeave(): void;
  onDrop(event: DragEvent): void;
}

/**
 * The callbacks are gathered in "on", which keeps them apart from the values that decide how the
 * row looks.
 */
export function ExplorerNode({
  id,
  row,
  isFocused,
  isRenaming,
  isCut,
  isDropTarget,
  status,
  ...on
}: ExplorerNodeProps) {
  // Depth starts at 0 for a top row. The indent is depth * 12 + 8 pixels, so depth 2 gives 32,
  // while aria-level counts from 1 and gives 3.
  const { node, depth, isOpen } = row;
  // Lets the import panel be mounted only for the row under the pointer or in focus.
  const [isPointed, setIsPointed] = useState(false);
  const isFolder = node.type === "folder";
  // Only a folder at the top of the tree can count as private; one with the same name deeper down
  // gets the ordinary style and tip.
  const isPrivate = isFolder && depth === 0 && isPrivateRelativePath(node.name);
  const { icon: Icon, colour } = !isFolder
    ? { icon: FileText, colour: "text-slate-400" }
    : isPrivate
      ? privateFolderStyle
      : folderStyle(node.name);
  // Files and folders without children both give 0, and then neither the chevron nor the number is
  // drawn.
  const count = node.children?.length ?? 0;
  const Chevron = isOpen ? ChevronDown : ChevronRight;
  return (
    <div
      id={id}
      role="treeitem"
      aria-level={depth + 1}
      aria-expanded={isFolder ? isOpen : undefined}
      aria-selected={isFocused}
      aria-label={node.name}
      data-tip={isPrivate ? PRIVATE_TIP : undefined}
      draggable={!isRenaming}
      onPointerEnter={() => setIsPointed(true)}
      onPointerLeave={() => setIsPointed(false)}
      onPointerDownCapture={on.onPress}
      onClick={isRenaming ? undefined : on.onActivate}
      onDragStart={on.onDragStart}
      onDragEnd={on.onDragEnd}
      onDragOver={(event) => {
        // A file row takes no drop. It returns before preventDefault, so this row does not offer
        // itself to the browser as a place to drop.
        if (!isFolder) return;
        // The browser fires a drop only where dragover was cancelled; without this line onDrop
        // would not run.
        event.preventDefault();
        event.stopPropagation();
        on.onDragOver();
      }}
      onDragLeave={on.onDragLeave}
      onDrop={(event) => {
        if (!isFolder) return;
        // Keeps the browser from handling the drop itself, for instance by opening a dropped link.
        event.preventDefault();
        // The folder has dealt with the drop, so no element above the tree row should handle it a
        // second time.
        event.stopPropagation();
        on.onDrop(event);
      }}
      style={{ paddingLeft: depth * 12 + 8 }}
      className={classNames(
        "group flex h-[26px] items-center gap-1.5 rounded-md pr-1 select-none hover:bg-ink/5",
        isFocused &&
          "group-focus-visible/tree:outline-2 group-focus-visible/tree:-outline-offset-2 group-focus-visible/tree:outline-emerald-600",
        isDropTarget && "bg-emerald-100",
        isCut && "opacity-50",
      )}
    >
      <span className="flex w-3.5 shrink-0 justify-center text-faint">
        {isFolder && count > 0 && <Chevron size={14} aria-hidden />}
      </span>
      <span className={classNames("flex w-[18px] shrink-0 justify-center", colour)}>
        <Icon size={Icon === TexGlyph ? 11 : 16} />
      </span>
      {isRenaming ? (
        <InlineRename name={node.name} onConfirm={on.onRename} onCancel={on.onCancelRename} />
      ) : (
        <>
          <span
            data-tip={isPrivate ? undefined : node.name}
            data-tip-if-cut
            className="min-w-0 flex-1 truncate"
          >
            {node.name}
          </span>
          {isFolder && count > 0 && (
            <span className="text-[11px] text-faint tabular-nums group-hover:hidden">{count}</span>
          )}
          {/* A panel for each row would cost more than all the rest of the list. */}
          {isFolder && (isPointed || isFocused) && (
            <FolderImportPopover
              folderPath={node.path}
              folderName={node.name}
              isReachable={isFocused}
              onClose={on.onChanged}
              onOpenExternal={on.onOpenExternal}
            />
          )}
          {status !== undefined && (
            <span
              className="mr-1 size-1.5 shrink-0 rounded-full bg-emerald-500"
              data-tip={`Indexed in Vector DB (${status})`}
            />
          )}
        </>
      )}
    </div>
  );
}
