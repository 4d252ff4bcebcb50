import { nowInSeconds } from "../../model/objects";
import type { Canvas } from "../../state/canvas";

export interface NewBlock {
  type: string;
  content: Record<string, unknown>;
  width: number;
  height: number;
  /** In page units; a free place in view without it. */
  at?: { x: number; y: number } | null;
}

/** Puts a finished block on the page, as one step to undo, and selects it. */
export function insertBlock(canvas: Canvas, { type, content, width, height, at }: NewBlock): void {
  const { objects, store, sections, freeSpot, goTo } = canvas;
  const id = `obj_import_${Date.now()}_${Math.floor(Math.random() * 1000)}`;
  const spot = at ? { x: at.x, y: at.y + sections.openAt(at.y), isBelow: false } : freeSpot(width, height);
  objects.recordStep((list) => [
    ...list,
    {
      id,
      type,
      x: Math.round(spot.x),
      y: Math.round(spot.y),
      width,
      height,
      zIndex: list.length + 1,
      content,
      isEditing: false,
      createdAt: nowInSeconds(),
    },
  ]);
  goTo(spot);
  store.setState({ selection: [id], tool: "select" });
}
