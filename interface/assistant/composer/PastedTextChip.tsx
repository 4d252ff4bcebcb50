/*
 * Shows a paste as a tile with its first characters, and the whole text with its size in a dialog
 * on a click. The component keeps only whether the dialog is open; the text and its removal belong
 * to the parent.
 */
import { X } from "lucide-react";
import { useState } from "react";
import { Button, classNames } from "../../shared/controls";
import { Dialog } from "../../shared/dialogs";
import { pastedSizeLabel } from "./messageText";

/**
 * Characters that the tile puts on the page. It is clamped to three lines anyway, so even a huge
 * paste costs little until it is opened.
 */
const PREVIEW = 200;

/** A long paste as a small tile, which opens the whole text. */
export function PastedTextChip({
  text,
  onRemove,
  surface = "white",
}: {
  text: string;
  /**
   * Without it the chip is for reading only: neither the corner button nor the action in the
   * dialog is drawn.
   */
  onRemove?(): void;
  surface?: "white" | "muted";
}) {
  // The dialog is mounted only while this is true, so the size is not measured for closed tiles.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <div className="group/chip relative shrink-0">
      <button
        type="button"
        title="View pasted text"
        onClick={() => setIsOpen(true)}
        className={classNames(
          "flex h-[84px] w-[132px] flex-col justify-between rounded-lg border border-hairline p-2 text-left hover:border-edge",
          surface === "white" ? "bg-page" : "bg-paper",
        )}
      >
        <span className="line-clamp-3 text-[10.5px] leading-[1.35] break-all text-soft">
          {text.slice(0, PREVIEW)}
        </span>
        <span className="text-[10px] font-semibold tracking-wide text-faint uppercase">Pasted</span>
      </button>
      {onRemove && (
        <button
          type="button"
          title="Remove"
          aria-label="Remove"
          onClick={onRemove}
          className="absolute -top-1.5 -right-1.5 grid size-5 place-items-center rounded-full bg-ink text-paper opacity-0 group-hover/chip:opacity-100 focus-visible:opacity-100 pointer-coarse:opacity-100"
        >
          <X size={12} aria-hidden />
        </button>
      )}
      {isOpen && (
        <Dialog
          title="Pasted text"
          width="w-[640px]"
          onClose={() => setIsOpen(false)}
          actions={
            onRemove && (
              <Button
                onClick={() => {
                  // Closed before the removal: if the parent reuses this component for another
                  // paste, as it would with index keys, the dialog would otherwise stay open on
                  // that one.
                  setIsOpen(false);
                  onRemove();
                }}
              >
                Remove from message
              </Button>
            )
          }
        >
          <p className="mb-2 text-secondary text-faint">{pastedSizeLabel(text)}</p>
          <pre className="font-mono text-secondary break-words whitespace-pre-wrap select-text">{text}</pre>
        </Dialog>
      )}
    </div>
  );
}
