import type { CanvasObject, InkStroke } from "../model/objects";

/** What a block keeps of the handwriting that it was made from. */
export type InkOrigin = {
  /** The strokes as they stood on the page. */
  inkStrokes?: InkStroke[];
  /** Where the block stood when it was made. */
  inkBox?: { x?: number; y?: number };
};

export function hasInkOrigin(
  object: CanvasObject,
): object is CanvasObject<InkOrigin & Record<string, unknown>> {
  const strokes = (object.content as InkOrigin).inkStrokes;
  return object.type !== "sketch" && Array.isArray(strokes) && strokes.length > 0;
}

/** The strokes that a block was made from, moved by as much as the block has moved since. In page form. */
export function strokesBack(block: CanvasObject, now: number): InkStroke[] {
  const { inkStrokes = [], inkBox } = block.content as InkOrigin;
  const dx = block.x - (inkBox?.x ?? block.x);
  const dy = block.y - (inkBox?.y ?? block.y);
  return inkStrokes.map((stroke, index) => ({
    ...stroke,
    id: `obj_${now}_ink${index}`,
    y: stroke.y + dy,
    cellId: block.cellId ?? stroke.cellId ?? null,
    ...(dx === 0
      ? {}
      : {
          width: stroke.width + dx,
          content: { ...stroke.content, points: stroke.content.points.map(([x, y]) => [x + dx, y]) },
        }),
  })) as InkStroke[];
}
