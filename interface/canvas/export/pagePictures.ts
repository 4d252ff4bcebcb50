import { readAsDataUrl, whiteCanvas } from "../../shared/pictures";
import { blockBounds, objectsBox, type Box } from "../model/bounds";
import type { CanvasObject } from "../model/objects";
import { layoutCells } from "../model/cells";
import { listToPage } from "../model/pageForm";
import { isVisible } from "../model/visible";
import type { Canvas } from "../state/canvas";
import { drawRegion } from "./drawRegion";
import { paginateForPdf, type PageCut } from "./pageCuts";
import { packPicture } from "./packedPicture";
import { contentHeight, contentWidth, PdfWriter } from "./PdfWriter";

const SCALE = 2;
/** What a browser's drawing surface can hold. */
const LARGEST_SIDE = 65_535;
const LARGEST_AREA = 2 ** 28;
/** Tall pictures are drawn piece by piece, in page units. */
const STRIP = 1500;

/** The objects that show, as they stand on the page, but for the free room in the section that is worked in. */
export function visibleObjects({ store }: Canvas): CanvasObject[] {
  const { objects, cells } = store.getState();
  const layout = layoutCells(cells, objects, null);
  return listToPage(
    objects.filter((object) => isVisible(object, layout)),
    layout,
  );
}

/** The box around some objects with a margin, within the page. Null without any. */
export function boxAround(objects: CanvasObject[], margin = 24): Box | null {
  const box = objectsBox(objects);
  return (
    box && {
      x: Math.max(0, box.x - margin),
      y: Math.max(0, box.y - margin),
      width: Math.ceil(box.width + 2 * margin),
      height: Math.ceil(box.height + 2 * margin),
    }
  );
}

/** How finely a region can be drawn, in pixels a page unit. */
export function fittingScale({ width, height }: Box): number {
  return Math.min(SCALE, LARGEST_SIDE / Math.max(width, height), Math.sqrt(LARGEST_AREA / (width * height)));
}

/** Told before each part of a long export is drawn. What it throws ends the export. */
type OnPart = (part: number, parts: number) => void;

/** A part of the page as a PNG, less finely when it is too large for a picture. */
export async function renderPageRegion(
  canvas: Canvas,
  region: Box,
  objects: CanvasObject[],
  onPart: OnPart,
): Promise<{ dataUrl: string; scale: number }> {
  const scale = fittingScale(region);
  const whole = whiteCanvas(region.width * scale, region.height * scale);
  for (let top = 0; top < region.height; top += STRIP) {
    onPart(top / STRIP + 1, Math.ceil(region.height / STRIP));
    const height = Math.min(STRIP, region.height - top);
    const strip = await drawRegion(canvas, objects, { ...region, y: region.y + top, height }, scale);
    if (strip) whole.context.drawImage(strip, 0, Math.round(top * scale));
    // Lets the page answer the user between the parts.
    await new Promise((resolve) => setTimeout(resolve));
  }
  const blob = await new Promise<Blob | null>((resolve) => whole.canvas.toBlob(resolve));
  if (!blob) throw new Error("The page is too large for one picture.");
  return { dataUrl: await readAsDataUrl(blob), scale };
}

export interface NotebookPdf {
  dataUrl: string;
  pages: number;
  /** Something below the last page did not fit. */
  isCut: boolean;
}

/** The whole page as an A4 document. Each page is cut first and drawn alone. */
export async function buildNotebookPdf(canvas: Canvas, onPage: OnPart): Promise<NotebookPdf | null> {
  const objects = visibleObjects(canvas);
  const box = boxAround(objects, 32);
  if (!box) return null;
  const cuts = cutPage(box, objects);
  const writer = new PdfWriter();
  for (const [index, { top, bottom }] of cuts.entries()) {
    onPage(index + 1, cuts.length);
    const region = { ...box, y: box.y + top, height: bottom - top };
    const picture = await drawRegion(canvas, objects, region, fittingScale(region));
    writer.addPage(picture && (await packPicture(picture)));
  }
  return {
    dataUrl: await readAsDataUrl(writer.finish()),
    pages: cuts.length,
    isCut: (cuts.at(-1)?.bottom ?? 0) < box.height,
  };
}

function cutPage(box: Box, objects: CanvasObject[]): PageCut[] {
  const pageHeight = Math.floor((box.width * contentHeight) / contentWidth);
  const bottoms = objects.map((object) => {
    const { y, height } = blockBounds(object);
    return y + height - box.y;
  });
  return paginateForPdf(box.height, pageHeight, bottoms, { gap: 4 });
}
