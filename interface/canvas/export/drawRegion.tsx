import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { drawElement, whiteCanvas } from "../../shared/pictures";
import { blockViews, prepareBlocks } from "../blocks";
import { drawStroke } from "../ink/drawStroke";
import { blockBounds, overlap, type Box } from "../model/bounds";
import { isStroke, type CanvasObject, type InkStroke } from "../model/objects";
import { CanvasContext, type Canvas } from "../state/canvas";

/** How far ink and captions may reach beyond the box that an object names. */
const REACH = 60;
/** A picture may have several addresses, and the page takes a moment for each that fails. */
const MOST_TRIES = 20;

/**
 * Draws a part of the page as it looks, without marks of selection or editing. Only what stands in that
 * part is laid out for it, so the cost does not follow the notebook's length. Null where nothing stands.
 */
export async function drawRegion(
  canvas: Canvas,
  objects: CanvasObject[],
  region: Box,
  scale: number,
): Promise<HTMLCanvasElement | null> {
  const around = {
    x: region.x - REACH,
    y: region.y - REACH,
    width: region.width + 2 * REACH,
    height: region.height + 2 * REACH,
  };
  const inside = objects.filter((object) => overlap(blockBounds(object), around));
  if (inside.length === 0) return null;
  const surface = whiteCanvas(region.width * scale, region.height * scale);
  const blocks = inside.filter((object) => !isStroke(object));
  if (blocks.length > 0) await drawBlocks(canvas, blocks, region, scale, surface.context);
  drawInk(inside.filter(isStroke), region, scale, surface.context);
  return surface.canvas;
}

function drawInk(
  strokes: InkStroke[],
  { x, y }: Box,
  scale: number,
  context: CanvasRenderingContext2D,
): void {
  context.save();
  context.setTransform(scale, 0, 0, scale, -x * scale, -y * scale);
  context.lineCap = "round";
  context.lineJoin = "round";
  for (const stroke of strokes) drawStroke(context, stroke, { scale });
  context.restore();
}

async function drawBlocks(
  canvas: Canvas,
  blocks: CanvasObject[],
  region: Box,
  scale: number,
  context: CanvasRenderingContext2D,
): Promise<void> {
  await prepareBlocks();
  const place = document.createElement("div");
  place.style.cssText = "position:fixed;left:-99999px;top:0;visibility:hidden";
  const sheet = document.createElement("div");
  sheet.style.cssText = `position:relative;overflow:hidden;width:${region.width}px;height:${region.height}px;visibility:visible`;
  place.append(sheet);
  document.body.append(place);
  const root = createRoot(sheet);
  try {
    flushSync(() =>
      root.render(
        <CanvasContext.Provider value={canvas}>
          {blocks.map((block) => (
            <StillBlock key={block.id} block={block} region={region} />
          ))}
        </CanvasContext.Provider>,
      ),
    );
    await Promise.all([document.fonts.ready, picturesOf(sheet)]);
    await drawElement(context, sheet, { width: region.width, height: region.height, scale });
  } finally {
    root.unmount();
    place.remove();
  }
}

/** Waits until every picture shows, or what stands in for one that cannot be loaded. */
async function picturesOf(sheet: HTMLElement): Promise<void> {
  for (let tries = 0; tries < MOST_TRIES; tries += 1) {
    const pictures = [...sheet.querySelectorAll("img")];
    const loaded = await Promise.allSettled(pictures.map((picture) => picture.decode()));
    if (loaded.every(({ status }) => status === "fulfilled")) return;
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
}

/** A block as it stands on the page while nobody touches it. */
function StillBlock({ block, region }: { block: CanvasObject; region: Box }) {
  const View = blockViews[block.type];
  if (!View) return null;
  const { x, y, width, zIndex } = block;
  return (
    // As wide inside as its frame on the page.
    <div
      className="absolute border border-transparent p-2"
      style={{ left: x - region.x, top: y - region.y, width: width || 300, zIndex }}
    >
      <View block={{ ...block, isEditing: false }} isSelected={false} />
    </div>
  );
}
