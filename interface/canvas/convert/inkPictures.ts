import { inkRoleOfStroke, inkRolePrintColours } from "../../shared/inkPalette";
import { loadPicture, whiteCanvas } from "../../shared/pictures";
import { pictureAddresses } from "../blocks";
import { objectsBox, type Box } from "../model/bounds";
import { isStroke, pointsOf, type CanvasObject, type InkStroke } from "../model/objects";
import { drawStroke } from "../ink/drawStroke";

/** Pictures for a model are no larger, and never enlarged. */
const MODEL_SIDE = 1400;
const FIGURE_SIDE = 2400;
const MARGIN = 20;
const SMALLEST_BOX = 80;

/**
 * The ink among some objects, for a model to read: each stroke in the colour of what its ink means, all
 * of one width. Null without ink.
 */
export function rasteriseSketchObjects(objects: CanvasObject[]): string | null {
  const strokes = objects.filter(isStroke).filter((stroke) => pointsOf(stroke).length > 0);
  const box = objectsBox(strokes);
  if (!box) return null;
  const width = Math.max(SMALLEST_BOX, box.width + 2 * MARGIN);
  const height = Math.max(SMALLEST_BOX, box.height + 2 * MARGIN);
  const scale = Math.min(1, MODEL_SIDE / Math.max(width, height));
  const { canvas, context } = whiteCanvas(width * scale, height * scale);
  context.setTransform(scale, 0, 0, scale, (MARGIN - box.x) * scale, (MARGIN - box.y) * scale);
  context.lineCap = "round";
  context.lineJoin = "round";
  context.lineWidth = Math.max(1.5 / scale, 4);
  for (const stroke of strokes) {
    context.strokeStyle = inkRolePrintColours[inkRoleOfStroke(stroke)];
    context.beginPath();
    for (const [x, y] of pointsOf(stroke)) context.lineTo(stroke.x + x, stroke.y + y);
    context.stroke();
  }
  return canvas.toDataURL("image/png");
}

/** The ink as it looks on the page, with the part of the page that the picture covers. */
export function rasteriseInkWithPressure(strokes: InkStroke[]): ({ src: string } & Box) | null {
  const ink = objectsBox(strokes.filter((stroke) => pointsOf(stroke).length > 0));
  if (!ink) return null;
  const widest = Math.max(...strokes.map((stroke) => stroke.content.strokeWidth ?? 3)) * 1.4;
  const margin = Math.ceil(widest / 2) + 8;
  const x = Math.floor(ink.x - margin);
  const y = Math.floor(ink.y - margin);
  const width = Math.ceil(ink.x + ink.width + margin) - x;
  const height = Math.ceil(ink.y + ink.height + margin) - y;
  const scale = Math.min(2, FIGURE_SIDE / Math.max(width, height));
  const { canvas, context } = whiteCanvas(width * scale, height * scale);
  context.setTransform(scale, 0, 0, scale, -x * scale, -y * scale);
  context.lineCap = "round";
  context.lineJoin = "round";
  for (const stroke of strokes) drawStroke(context, stroke, { scale });
  return { src: canvas.toDataURL("image/png"), x, y, width, height };
}

/** A picture block, small enough for a model. Null when the picture cannot be read. */
export async function downscaleImageObject({ content }: CanvasObject): Promise<string | null> {
  for (const address of pictureAddresses(content.src as string)) {
    const picture = await loadPicture(address).catch(() => null);
    if (!picture) continue;
    const { naturalWidth, naturalHeight } = picture;
    const scale = Math.min(1, MODEL_SIDE / Math.max(naturalWidth, naturalHeight));
    if (scale === 1 && /^data:image\/(?!svg)/i.test(address)) return address;
    const { canvas, context } = whiteCanvas(naturalWidth * scale, naturalHeight * scale);
    context.drawImage(picture, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL("image/png");
  }
  return null;
}
