import type { ComponentType } from "react";
import type { CanvasObject } from "./model/objects";

/**
 * The inside of one block: its rendering, or its editor while `block.isEditing`. The frame around it,
 * which places, moves and resizes it and holds its buttons, belongs to the page. The view is drawn
 * again only when its own block changes.
 *
 * It stands inside `CanvasContext`, and reads and changes the notebook through `state/canvas.ts`.
 * A press on an input, a button, editable text or anything marked `data-no-drag` never moves the block.
 */
export interface BlockViewProps<Content = Record<string, unknown>> {
  /** In section form. Change it with `patchContent`, `editContent` and `toggleEditing`. */
  block: CanvasObject<Content>;
  /** The block alone is selected, so it may show controls of its own. */
  isSelected: boolean;
}

export type BlockView = ComponentType<BlockViewProps>;
