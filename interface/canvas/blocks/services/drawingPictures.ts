/*
 * Turns the source of SVG blocks into pictures and stores them in the blocks' content. Blocks
 * present at the start and those reported by later changes take the same path: filter, rasterize,
 * then write back if the source still matches.
 */
import { needsRaster, normalizeSvg, rasterizeSvg, svgHash } from "../../../shared/pictures";
import { pushDownAfterGrowth, isConvertedInkBlock } from "../../model/flow";
import type { CanvasObject } from "../../model/objects";
import type { Canvas } from "../../state/canvas";
import type { ImageContent } from "../pictures/ImageBlock";
import { cellFinder } from "./cellFinder";

/** Draws a picture of every changed SVG block, for whatever needs a picture file. */
export function keepDrawingPictures({ objects, store }: Canvas): () => void {
  const drawing = new Set<string>();

  async function draw(id: string, svg: string): Promise<void> {
    // Block and source together, so the same drawing is not rasterized twice at once, while an
    // edited source need not wait for the older one.
    const key = `${id} ${svgHash(svg)}`;
    const normalized = normalizeSvg(svg);
    if (!normalized.ok || drawing.has(key)) return;
    drawing.add(key);
    const src = await rasterizeSvg(normalized.svg, normalized.width, normalized.height);
    drawing.delete(key);
    const block = objects.byId.get(id);
    // The block may have been deleted or edited during the wait; a picture of an older source is
    // dropped.
    if (!src || !block || (block.content as ImageContent).svg !== svg) return;
    // Keeps the drawing's proportions at the block's width: 300 wide with a 200 by 100 drawing
    // gives 150.
    const height = Math.round((block.width * normalized.height) / normalized.width);
    const content = { ...block.content, svg: normalized.svg, src, rasterOf: svgHash(normalized.svg) };
    const drawn = { ...block, height, content };
    objects.replaceCurrentStep((list) => {
      const next = list.with(list.indexOf(block), drawn);
      return isConvertedInkBlock(drawn)
        ? pushDownAfterGrowth(next, id, cellFinder(store.getState().cells), block.y + block.height)
        : next;
    });
  }

  const look = (changed: CanvasObject[]): void => {
    for (const { id, type, isEditing, content } of changed) {
      if (type === "image" && !isEditing && needsRaster(content)) void draw(id, content.svg);
    }
  };
  look(store.getState().objects);
  return objects.subscribe(({ added }) => look(added));
}
