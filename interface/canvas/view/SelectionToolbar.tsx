import { ArrowDown, ArrowUp, Copy, Layers, Lock, LockOpen, Trash2, UnfoldVertical, X } from "lucide-react";
import { Button, IconButton } from "../../shared/controls";
import { ConversionActions } from "../convert";
import { useCanvas, useCanvasState } from "../state/canvas";

/** What can be done with the selection, floating over the page while there is one. */
export function SelectionToolbar() {
  const canvas = useCanvas();
  const { sections } = canvas;
  const ids = useCanvasState((state) => state.selection);
  const hasSections = useCanvasState((state) => state.layout !== null);
  // Follows the objects too: what is offered depends on what they hold.
  useCanvasState((state) => (ids.length > 0 ? state.objects : null));
  if (ids.length === 0) return null;
  const selected = canvas.selectedOnPage();
  const isLocked = selected.some((object) => object.isLocked);
  return (
    <div className="pointer-events-none absolute inset-x-4 top-4 z-30 flex justify-center">
      <div
        role="toolbar"
        aria-label="Selection"
        className="pointer-events-auto flex max-w-full items-center gap-0.5 overflow-x-auto rounded-xl border border-edge bg-page/95 p-1 shadow-lg shadow-ink/10 backdrop-blur-sm"
      >
        <span className="px-2 text-secondary whitespace-nowrap text-soft tabular-nums">
          {ids.length} Selected
        </span>
        <ConversionActions selected={selected} />
        <Button
          small
          look="quiet"
          icon={UnfoldVertical}
          data-tip="Make room: push this and everything below it in this section down, to write above it. Press again for more space."
          onClick={() => canvas.makeRoom(ids)}
        >
          Make room
        </Button>
        <Button
          small
          look="quiet"
          icon={Copy}
          data-tip="Duplicate: a copy of the selection, ready to drag"
          onClick={() => canvas.duplicate(ids)}
        >
          Duplicate
        </Button>
        <IconButton
          icon={ArrowUp}
          label={hasSections ? "Move to the cell above" : "Bring Selected Block(s) to Front"}
          onClick={() => (hasSections ? sections.moveSelection(-1) : canvas.bringToFront(ids))}
        />
        <IconButton
          icon={ArrowDown}
          label={hasSections ? "Move to the cell below" : "Send Selected Block(s) to Back"}
          onClick={() => (hasSections ? sections.moveSelection(1) : canvas.sendToBack(ids))}
        />
        {hasSections && (
          <IconButton
            icon={Layers}
            label="Bring to front — double-click to send to back"
            onClick={() => canvas.bringToFront(ids)}
            onDoubleClick={() => canvas.sendToBack(ids)}
          />
        )}
        <IconButton
          icon={isLocked ? Lock : LockOpen}
          label="Toggle Lock Position (Prevents moving)"
          pressed={isLocked}
          onClick={() => canvas.toggleLock(ids)}
          className="aria-pressed:bg-amber-100! aria-pressed:text-amber-900!"
        />
        <Button small look="quiet" icon={Trash2} onClick={() => canvas.remove(ids)} className="text-red-700!">
          Delete
        </Button>
        <IconButton icon={X} label="Deselect All" onClick={canvas.deselect} />
      </div>
    </div>
  );
}
