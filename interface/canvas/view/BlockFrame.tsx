/*
 * Draws one block of a section by its id: the view that `blockViews` holds for its type, wrapped
 * in a frame that takes focus and, when the block is the only one selected, carries its controls.
 * Everything shown comes from the canvas store, and clicks and keys go back through the actions of
 * `useCanvas`, so nothing here keeps state of its own. The grips and the move handle have no
 * pointer handlers, only data attributes that mark them for dragging.
 */
import { Check, GripHorizontal, Loader, Pencil, Trash2, X } from "lucide-react";
import { memo, type KeyboardEvent } from "react";
import { Button, classNames, IconButton } from "../../shared/controls";
import { blockViews, CopyBlockButton } from "../blocks";
import type { CanvasObject } from "../model/objects";
import { useCanvas, useCanvasState, useObject } from "../state/canvas";

/**
 * In page units, like the `y` it is compared with. It matches the 2rem that `-top-8` lifts the
 * button bar at the usual root font size, so the two change together: at `y` 31 the bar hangs
 * below the block, at 32 it stands above.
 */
const BAR_HEIGHT = 32;

const NAMES: Partial<Record<string, string>> = {
  paragraph: "Text",
  equation: "Equation",
  image: "Picture",
  code_cell: "Code cell",
  table: "Table",
  link: "Link",
  shape: "Shape",
};

/** A shape's controls are always there. */
function hasEditor(type: string): boolean {
  // A type without a view has no editor either, so Enter and the pencil are left out for it.
  return type in blockViews && type !== "shape";
}

/** A block on the page with its handles and buttons. Drawn again only when this block changes. */
export const BlockFrame = memo(function BlockFrame({ id }: { id: string }) {
  const { select, objects } = useCanvas();
  const stored = useObject(id);
  // The selector answers a boolean, so a changed selection matters only to frames for which the
  // answer flips.
  const isSelected = useCanvasState((state) => state.selection.includes(id));
  // Among several, handles and buttons of each would only be in the way.
  const isAlone = useCanvasState((state) => state.selection.length === 1) && isSelected;
  // Null for all blocks but the one being resized, which spares the others a redraw at each step
  // of the drag.
  const resizing = useCanvasState((state) => (state.resizing?.id === id ? state.resizing : null));
  // Stays below the hooks, which React needs in the same order on each draw. A removed block can
  // still get here, since `BlockLayer` renews its ids only on the next animation frame.
  if (!stored) return null;
  // The size under way is laid over a copy: a stored width of 300 with 420 in `resizing` is drawn
  // at 420, while the stored object keeps 300.
  const block = resizing ? { ...stored, ...resizing } : stored;
  const { type, x, y, width, zIndex, isEditing, isLocked, isCandidate } = block;
  const View = blockViews[type];
  // The section's header covers what would stand above a block at its top.
  const isAtTop = y < BAR_HEIGHT;
  const isFreelySized = type === "image" || type === "shape";
  /** The first time it selects the block, then it opens the editor. */
  const onKeyDown = (event: KeyboardEvent): void => {
    // Key presses bubble up from the editor and buttons inside, and Enter there must keep its own
    // meaning.
    if (event.key !== "Enter" || event.target !== event.currentTarget) return;
    event.preventDefault();
    // A block selected among several is not alone, so Enter first narrows the selection to it.
    if (!isAlone) select([id]);
    else if (hasEditor(type)) objects.toggleEditing(id, true);
  };
  // `viewport.frameOf` finds the frame by `data-canvas-object`. Left and top count from the
  // section's box in `BlockLayer`, which also applies the zoom, so neither is added here.
  return (
    <div
      data-canvas-object={id}
      role="group"
      aria-label={NAMES[type] ?? "Block"}
      tabIndex={0}
      onKeyDown={onKeyDown}
      className={classNames(
        "absolute touch-none rounded-md border p-2 data-moving:cursor-grabbing data-moving:shadow-xl",
        isSelected || isEditing ? "border-edge bg-page ring-2 ring-emerald-600/35" : "border-transparent",
      )}
      style={{ left: x, top: y, width: width || 300, zIndex }}
    >
      {View ? (
        <View block={block} isSelected={isAlone} />
      ) : (
        <p className="text-control text-faint">
          This block was made by a newer version. It is kept as it is.
        </p>
      )}
      {isAlone && !isLocked && (
        <span
          data-resize="x"
          data-no-drag
          data-tip="Drag to change width"
          className="absolute top-1/2 -right-1.5 h-8 w-2 -translate-y-1/2 cursor-ew-resize rounded-full border border-white bg-emerald-600 pointer-coarse:before:absolute pointer-coarse:before:-inset-4"
        />
      )}
      {isAlone && !isLocked && isFreelySized && (
        <span
          data-resize="xy"
          data-no-drag
          data-tip="Drag to resize"
          className="absolute -right-1.5 -bottom-1.5 size-3.5 cursor-nwse-resize rounded-sm border border-white bg-emerald-600 pointer-coarse:before:absolute pointer-coarse:before:-inset-3"
        />
      )}
      {isCandidate && <CandidateBar id={id} isHigh={isAlone || isEditing} />}
      {(isAlone || isEditing) && (
        <div
          className={classNames(
            "pointer-events-none absolute left-0 flex min-w-full justify-between gap-1 *:pointer-events-auto",
            isAtTop ? "-bottom-8 pointer-coarse:-bottom-11.5" : "-top-8 pointer-coarse:-top-11.5",
          )}
        >
          {!isLocked && <MoveHandle />}
          {isAlone && <BlockButtons block={block} />}
        </div>
      )}
    </div>
  );
});

function MoveHandle() {
  return (
    <span
      data-move-handle
      data-tip="Drag to move this block"
      className="flex h-6.5 cursor-grab items-center gap-1 rounded-md border border-edge bg-page px-1.5 text-secondary font-medium text-soft shadow-sm hover:text-ink pointer-coarse:h-10 pointer-coarse:px-3"
    >
      <GripHorizontal size={14} aria-hidden />
      Move
    </span>
  );
}

/**
 * `ml-auto` keeps the buttons at the right even when a locked block shows no move handle beside
 * them.
 */
function BlockButtons({ block }: { block: CanvasObject }) {
  const { objects, remove } = useCanvas();
  return (
    <div
      data-no-drag
      className="ml-auto flex items-center rounded-md border border-edge bg-page shadow-sm pointer-coarse:*:size-10"
    >
      <CopyBlockButton block={block} />
      {hasEditor(block.type) && (
        <IconButton small icon={Pencil} label="Edit" onClick={() => objects.toggleEditing(block.id, true)} />
      )}
      <IconButton small icon={Trash2} label="Delete Object" onClick={() => remove([block.id])} />
    </div>
  );
}

/** `isHigh` keeps it clear of the block's own buttons. */
function CandidateBar({ id, isHigh }: { id: string; isHigh: boolean }) {
  const { acceptCandidate, remove } = useCanvas();
  return (
    <div
      data-no-drag
      className={classNames(
        "absolute left-0 flex items-center gap-2 rounded-md bg-ink py-1 pr-1 pl-2 text-secondary whitespace-nowrap text-paper shadow-md",
        isHigh ? "-top-18" : "-top-10",
      )}
    >
      <Loader size={14} aria-hidden className="animate-spin" />
      AI Candidate
      <Button
        small
        icon={Check}
        className="text-ink"
        data-tip="Accept candidate into notebook"
        onClick={() => acceptCandidate(id)}
      >
        Accept
      </Button>
      <Button small icon={X} className="text-ink" data-tip="Discard candidate" onClick={() => remove([id])}>
        Discard
      </Button>
    </div>
  );
}
