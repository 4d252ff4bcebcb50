/*
 * Shows the actions for the selected objects and passes each on to the canvas with the selected
 * ids. The objects themselves are read from the canvas on each render, to decide the lock's look,
 * the conversions on offer and where the toolbar sits. It stays at the top of the page unless it
 * would cover the selection there and not at the bottom.
 */
import { ArrowDown, ArrowUp, Copy, Layers, Lock, LockOpen, Trash2, UnfoldVertical, X } from "lucide-react";
import { Button, classNames, IconButton, type ButtonProps } from "../../shared/controls";
import { ConversionActions } from "../convert";
import { objectsBox } from "../model/bounds";
import { isStroke, type CanvasObject } from "../model/objects";
import { useCanvas, useCanvasState, type Canvas } from "../state/canvas";

/** What the toolbar covers below the page's upper edge, in pixels. */
const COVERED = 60;
/** What a block that is selected alone has above it. */
const BLOCK_BUTTONS = 32;

/** What can be done with the selection, floating over the page while there is one. */
export function SelectionToolbar() {
  const canvas = useCanvas();
  const { sections } = canvas;
  const ids = useCanvasState((state) => state.selection);
  // With several sections the arrows move the selection between them, and stacking gets a button
  // of its own; with one section the arrows do the stacking.
  const hasSections = useCanvasState((state) => state.cells.length > 1);
  // Follows the objects too: what is offered depends on what they hold.
  useCanvasState((state) => (ids.length > 0 ? state.objects : null));
  // Comes after the hooks, which have to run even when nothing is selected.
  if (ids.length === 0) return null;
  // Reads the canvas without subscribing, so it is the objects subscription above that keeps this
  // list up to date.
  const selected = canvas.selectedOnPage();
  // One locked object among several is enough to show the whole selection as locked.
  const isLocked = selected.some((object) => object.isLocked);
  return (
    <div
      className={classNames(
        "pointer-events-none absolute inset-x-4 z-30 @container flex justify-center",
        isInTheWay(canvas, selected) ? "bottom-16" : "top-4",
      )}
    >
      <div
        role="toolbar"
        aria-label="Selection"
        className="pointer-events-auto max-w-full rounded-xl bg-ink/88 shadow-lg shadow-ink/20 backdrop-blur-sm"
      >
        <div className="on-dark flex flex-wrap items-center justify-center gap-0.5 p-1 pointer-coarse:*:min-h-10 pointer-coarse:*:min-w-10">
          <span className="flex items-center px-2 text-secondary whitespace-nowrap text-soft tabular-nums">
            {ids.length} Selected
          </span>
          <ConversionActions selected={selected} />
          <Action
            icon={UnfoldVertical}
            label="Make room"
            tip="Make room: push this and everything below it in this section down, to write above it. Press again for more space."
            onClick={() => canvas.makeRoom(ids)}
          />
          <Action
            icon={Copy}
            label="Duplicate"
            tip="Duplicate: a copy of the selection, ready to drag"
            onClick={() => canvas.duplicate(ids)}
          />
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
          <Action
            icon={Trash2}
            label="Delete"
            tip="Delete"
            onClick={() => canvas.remove(ids)}
            className="text-red-300!"
          />
          <IconButton icon={X} label="Deselect All" onClick={canvas.deselect} />
        </div>
      </div>
    </div>
  );
}

/** A button that keeps only its icon where there is little room. */
function Action({ label, tip, ...rest }: ButtonProps & { label: string; tip: string }) {
  // The hidden label stays available to screen readers, so the button keeps its name when only the
  // icon shows.
  return (
    <Button small look="quiet" data-tip={tip} {...rest}>
      <span className="@max-5xl:sr-only">{label}</span>
    </Button>
  );
}

/** Whether the toolbar would cover what is selected, and would not at the lower edge. */
function isInTheWay({ viewport, store }: Canvas, selected: CanvasObject[]): boolean {
  // In page units, like the visible box, so the two can be compared directly.
  const box = objectsBox(selected);
  const view = viewport.visibleBox();
  const [only, ...others] = selected;
  // True only for a single object that is not a stroke; two blocks, or one stroke, have no buttons
  // above them.
  const hasButtons = only !== undefined && others.length === 0 && !isStroke(only);
  // Converts screen pixels to page units: a lone block at zoom 2 gives (60 + 32) / 2 = 46, and a
  // stroke at zoom 0.5 gives 120.
  const covered = (COVERED + (hasButtons ? BLOCK_BUTTONS : 0)) / store.getState().zoom;
  // The top is free if the selection ends above the view or starts below the covered strip.
  if (!box || box.y + box.height < view.y || box.y > view.y + covered) return false;
  // Moves down only if the selection ends well above the lower edge. For strokes at zoom 1 in a
  // view from 0 to 800, covered is 60 and the limit 680: a box from 20 to 120 sends the toolbar
  // down, while one from 20 to 720 would be covered at either edge and leaves it at the top.
  return box.y + box.height < view.y + view.height - 2 * covered;
}
