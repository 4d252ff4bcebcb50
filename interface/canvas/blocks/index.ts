import type { ComponentType } from "react";
import type { CanvasObject } from "../model/objects";
import type { BlockView } from "../slots";

/** What shows a block, by its type. Types that are not here are kept as they are and shown as unknown. */
export const blockViews: Partial<Record<string, BlockView>> = {};

/** The toolbar's "Insert" button with its menus. */
export const InsertMenu: ComponentType | null = null;

/** Stands once in an open canvas and shows nothing: what blocks need while they are not in view. */
export const BlockServices: ComponentType | null = null;

/** The button "Copy as LaTeX source" in a selected block's frame; nothing for blocks without any. */
export const CopyBlockButton: ComponentType<{ block: CanvasObject }> | null = null;
