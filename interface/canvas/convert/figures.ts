/*
 * Swaps strokes for a picture block and back again. Keeping a figure happens at once on the page,
 * while redrawing first builds the same kind of block, asks a model for an SVG and adds it to that
 * block when the answer is usable. Both store the strokes and the block's starting place in its
 * content, which is what lets backToInk restore them later. Replacements go through recordStep in
 * one piece, so strokes and block are never both missing from the page.
 */
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { normalizeSvg } from "../../shared/pictures";
import { isStroke, nowInSeconds, type CanvasObject, type InkStroke } from "../model/objects";
import type { Canvas } from "../state/canvas";
import { refusalToSend } from "./convertInkToText";
import { strokesBack } from "./ink";
import { rasteriseSketchObjects, rasteriseInkWithPressure } from "./inkPictures";
import { unlessStopped } from "./unlessStopped";

/** A picture block that shows strokes as they are and keeps them. */
function inkFigureFromStrokes(strokes: InkStroke[], id: string, zIndex: number): CanvasObject | null {
  const picture = rasteriseInkWithPressure(strokes);
  if (!picture) return null;
  // What remains after src is the part of the page that the picture covers, so the block lands
  // exactly over its strokes. That includes the margin, which is why inkBox takes its corner from
  // here and not from the strokes.
  const { src, ...box } = picture;
  return {
    id,
    type: "image",
    ...box,
    zIndex,
    cellId: strokes[0]?.cellId ?? null,
    content: { src, inkStrokes: strokes, inkBox: { x: box.x, y: box.y } },
    isEditing: false,
    createdAt: nowInSeconds(),
  };
}

function replaceStrokes(canvas: Canvas, strokes: InkStroke[], block: CanvasObject): void {
  // Matched by id against the list at the time of the step, so objects added since the selection
  // was made stay.
  const ids = new Set(strokes.map((stroke) => stroke.id));
  canvas.objects.recordStep((list) => [...list.filter((object) => !ids.has(object.id)), block]);
  canvas.store.setState({ selection: [block.id], tool: "select", lasso: [] });
}

export function keepAsFigure(canvas: Canvas, selected: CanvasObject[]): void {
  // Hidden strokes are neither drawn nor removed; they stay on the page as they were.
  const strokes = selected.filter(isStroke).filter((stroke) => !stroke.hidden);
  if (strokes.length === 0) return canvas.showStatus("Select handwriting with the lasso first.");
  const figure = inkFigureFromStrokes(strokes, `obj_figure_${Date.now()}`, canvas.objects.byId.size + 1);
  if (!figure) return canvas.showStatus("Could not draw that selection as a picture.");
  replaceStrokes(canvas, strokes, figure);
  canvas.showStatus("Kept as a picture.");
}

/** Has a model redraw the selected strokes. They stay until there is a usable drawing. */
export async function redrawAsSvg(canvas: Canvas, selected: CanvasObject[]): Promise<void> {
  const strokes = selected.filter(isStroke).filter((stroke) => !stroke.hidden);
  if (strokes.length === 0) return canvas.showStatus("Select a drawing with the lasso first.");
  // The drawing goes to a model as well, so a private notebook is turned away before the bridge is
  // asked.
  const refusal = refusalToSend(canvas);
  if (refusal) return canvas.showStatus(refusal);
  const draw = bridge().notebookInkToSvg;
  if (!draw) {
    return canvas.showStatus("Convert to SVG needs the desktop app, the web app, or a connected PC.");
  }
  // Made before the model is asked, so the block keeps the strokes as they were when they were
  // sent.
  const base = inkFigureFromStrokes(strokes, `obj_svg_${Date.now()}`, canvas.objects.byId.size + 1);
  // Two pictures of the same strokes: base shows them as they look on the page and stays in the
  // block as src, while this one has even line widths and is meant for the model.
  const imageBase64 = rasteriseSketchObjects(strokes);
  if (!base || !imageBase64) return canvas.showStatus("Could not read that selection as a drawing.");

  await canvas.whileBusy("redraw", async (signal) => {
    canvas.showStatus("Redrawing as SVG…");
    try {
      const { width, height } = base;
      const request = { imageBase64, width, height, filePath: canvas.place.filePath };
      // A stop only ends the waiting. It rejects into the catch below, so placeDrawing is not
      // reached and the strokes stay.
      const answer = await unlessStopped(draw(request), signal);
      canvas.showStatus(
        answer.success && answer.data.svg
          ? placeDrawing(canvas, strokes, base, answer.data)
          : answer.error || "Convert to SVG failed.",
      );
    } catch (error) {
      canvas.showStatus(messageOf(error) || "Convert to SVG failed.");
    }
  });
}

function placeDrawing(
  canvas: Canvas,
  strokes: InkStroke[],
  base: CanvasObject,
  { svg, corrections = [], engine }: { svg: string; corrections?: string[]; engine: string },
): string {
  // Checked before anything is replaced: an SVG that normalizeSvg turns down leaves the strokes in
  // place and its error is shown.
  const drawing = normalizeSvg(svg);
  if (!drawing.ok) return `The model's SVG could not be used: ${drawing.error}`;
  // Stricter than the conversion to text, which goes on with the strokes that are left. A drawing
  // shows all of them at once, so a single missing stroke calls it off.
  if (strokes.some((stroke) => !canvas.objects.byId.has(stroke.id))) {
    return "The drawing changed while it was being redrawn, so nothing was replaced. Try again.";
  }
  const corrected = corrections.length > 0 ? { svgCorrections: corrections } : {};
  // Spreading the base content keeps src, inkStrokes and inkBox beside the SVG. Without inkStrokes
  // the block would not be offered "Back to ink", as the message promises.
  replaceStrokes(canvas, strokes, { ...base, content: { ...base.content, svg: drawing.svg, ...corrected } });
  const back = '"Back to ink" returns the handwriting.';
  return corrections.length > 0
    ? `Redrawn as SVG, with corrections: ${corrections.join("; ")}. ${back}`
    : `Redrawn as SVG${engine ? ` (${engine})` : ""}, nothing corrected. ${back}`;
}

/** Puts the strokes that a block was made from back in its place. */
export function backToInk(canvas: Canvas, block: CanvasObject): void {
  // The strokes come back moved along with their block and under new ids made from this time.
  const strokes = strokesBack(block, Date.now());
  if (strokes.length === 0) return;
  canvas.objects.recordStep((list) => [...list.filter((object) => object.id !== block.id), ...strokes]);
  // The ids must come from the returned strokes, as the ones stored in the block are no longer in
  // use.
  canvas.select(strokes.map((stroke) => stroke.id));
  canvas.showStatus("Back to handwriting.");
}
