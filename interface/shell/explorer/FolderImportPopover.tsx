/*
 * Draws a folder row's plus button and the panel it opens, with the folder's path to copy, links
 * to outside sources and a button for a subfolder. The open state is kept here and changes through
 * one function, so the parent is told of a close both when the popover reports it and when the
 * subfolder step ends. React events bubble along the component tree even out of a portal, so the
 * wrapping span stops clicks and keys before the row's own handlers get them.
 */
import { FolderPlus, Plus } from "lucide-react";
import { useState } from "react";
import { bridge } from "../../shared/bridge/bridge";
import { copyText } from "../../shared/clipboard/clipboard";
import { Button, classNames, IconButton } from "../../shared/controls";
import { promptText } from "../../shared/dialogs";
import { Popover } from "../../shared/menus";
import { notice, useAsyncAction } from "../../shared/notices";
import { sourcesFor } from "./sources";

interface FolderImportPopoverProps {
  folderPath: string;
  folderName: string;
  /** Whether the keyboard gets to the button. */
  isReachable: boolean;
  /**
   * Called on each change to closed, also after a subfolder was refused or its name left out.
   */
  onClose(): void;
  onOpenExternal(url: string): void;
}

/** A folder's "+": where its files can come from, and a new folder inside it. */
export function FolderImportPopover({
  folderPath,
  folderName,
  isReachable,
  onClose,
  onOpenExternal,
}: FolderImportPopoverProps) {
  const [isOpen, setIsOpen] = useState(false);
  const copy = useAsyncAction(() => copyText(folderPath));

  // Both ways of closing meet here; setting the state alone would leave the parent untold.
  function change(open: boolean): void {
    setIsOpen(open);
    if (!open) onClose();
  }

  async function addFolder(): Promise<void> {
    const name = await promptText("New folder name");
    // A cancelled or empty name asks nothing of the host, but the panel still closes below.
    if (name) {
      const answer = await bridge().createFolder?.(folderPath, name);
      // Without a host that offers createFolder the answer is undefined, so the fallback text is
      // shown; a failing host's own error comes first.
      if (!answer?.success) notice(answer?.error ?? "Folders can only be made in the desktop app.");
    }
    change(false);
  }

  return (
    // What is pressed in here belongs to the panel, not to the folder's row.
    <span
      className="contents"
      onClick={(event) => event.stopPropagation()}
      onKeyDown={(event) => event.stopPropagation()}
    >
      <Popover
        label={`Import papers into ${folderName}`}
        side="right"
        className="w-80 p-3"
        open={isOpen}
        onOpenChange={change}
        trigger={
          <IconButton
            icon={Plus}
            label="Add files"
            small
            tabIndex={isReachable ? 0 : -1}
            className={classNames(
              "focus-visible:-outline-offset-2",
              !isOpen && "not-group-hover:not-focus-visible:sr-only",
            )}
          />
        }
      >
        <h3 className="mb-3 truncate font-semibold">Import papers into {folderName}</h3>
        <p className="mb-1 text-secondary text-faint">Folder</p>
        <div className="mb-3 flex items-center gap-2">
          <code className="min-w-0 flex-1 truncate rounded bg-desk px-2 py-1 text-secondary">
            {folderPath}
          </code>
          <Button small onClick={copy.run}>
            {copy.state === "done" ? "Copied" : "Copy"}
          </Button>
        </div>
        <p className="mb-1 text-secondary text-faint">Sources</p>
        <div className="mb-3 grid grid-cols-[auto_auto] gap-1">
          {sourcesFor(folderName).map((source) => (
            <Button
              key={source.label}
              look="quiet"
              small
              className="justify-start px-1.5"
              onClick={() => onOpenExternal(source.url)}
            >
              <span aria-hidden className="w-4 text-center">
                {source.emoji}
              </span>
              <span className="truncate">{source.label}</span>
            </Button>
          ))}
        </div>
        <Button icon={FolderPlus} small onClick={addFolder}>
          New Subfolder
        </Button>
      </Popover>
    </span>
  );
}
