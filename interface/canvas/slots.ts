import type { ComponentType } from "react";
import type { CanvasObject } from "./model/objects";

/**
 * What the page leaves to the folders beside it. Each component stands inside `CanvasContext`: it reads
 * and changes the notebook through `useCanvas` and `useCanvasState` of `state/canvas.ts`.
 */

/**
 * The inside of one block: its rendering, or its editor while `block.isEditing`. The frame around it,
 * which places, moves and resizes it and holds its buttons, belongs to the page. The view is drawn
 * again only when its own block changes.
 *
 * A press on an input, a button, editable text or anything marked `data-no-drag` never moves the block.
 */
export interface BlockViewProps<Content = Record<string, unknown>> {
  /** In section form. Change it with `patchContent`, `editContent` and `toggleEditing`. */
  block: CanvasObject<Content>;
  /** The block alone is selected, so it may show controls of its own. */
  isSelected: boolean;
}

export type BlockView = ComponentType<BlockViewProps>;

/** Buttons of the selection toolbar, before "Make room". */
export type SelectionActions = ComponentType<{
  /** The selected objects, in page form and in paint order. */
  selected: CanvasObject[];
}>;
