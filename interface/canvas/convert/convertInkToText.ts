/*
 * Turns selected strokes and pictures into one Markdown block. The selection is split into sources
 * in reading order, each is sent to the model through the bridge in turn, and the answers are
 * joined and placed in a single step. A source that cannot be read becomes a failure value, so the
 * others still count, whereas a stop or a thrown error ends the run before the page is touched.
 * Because the page can change while the model works, placing looks at the objects present at that
 * moment rather than at the selection from the start.
 */
import { isPrivatePath, privateNotice } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { blockBounds, objectsBox } from "../model/bounds";
import { isStroke, nowInSeconds, pointsOf, type CanvasObject, type InkStroke } from "../model/objects";
import type { Canvas } from "../state/canvas";
import { rasteriseSketchObjects, downscaleImageObject } from "./inkPictures";
import { engineName, recognitionToMarkdown } from "./recognition";
import { unlessStopped } from "./unlessStopped";

/** One thing to read: all the ink together, or one picture. */
interface Source {
  /**
   * At most one source is of kind "ink", which leftOver relies on when it names what was not read.
   */
  kind: "ink" | "image";
  x: number;
  y: number;
  strokes: InkStroke[];
  picture(): Promise<string | null>;
}

/**
 * The key tells the two apart: placeText and leftOver test for "text" or "failure", and keep
 * readings at the same index as their sources.
 */
type Reading = { text: string; engine?: string } | { failure: string };

/** The page's part of the private-folder rule: null when the notebook may be shown to a model. */
export function refusalToSend({ place }: Canvas): string | null {
  return isPrivatePath(place.filePath, place.projectDir) ? privateNotice(place.filePath) : null;
}

/** Reads the selected handwriting and pictures into one text block, which keeps the strokes. */
export async function convertInkToText(canvas: Canvas, selected: CanvasObject[]): Promise<void> {
  const strokes = selected.filter(isStroke);
  const pictures = selected.filter((object) => object.type === "image" && object.content.src);
  if (strokes.length + pictures.length === 0) {
    return canvas.showStatus("Select handwriting or a PDF clipping with the lasso first.");
  }
  // Asked before any picture is drawn or sent. redrawAsSvg makes the same check for its own
  // request.
  const refusal = refusalToSend(canvas);
  if (refusal) return canvas.showStatus(refusal);
  await canvas.whileBusy("convert", async (signal) => {
    try {
      const sources = sourcesOf(strokes, pictures);
      const readings: Reading[] = [];
      // One after the other, so the status can count along, as in "Reading 2 of 3".
      for (const [index, source] of sources.entries()) {
        const count = sources.length > 1 ? `${index + 1} of ${sources.length}` : "handwriting";
        canvas.showStatus(`Reading ${count} (Markdown) with PC Engine…`);
        // A stop rejects here and leaves the loop, so readings that were already finished are
        // dropped and nothing is placed.
        readings.push(await unlessStopped(read(canvas, source, selected), signal));
      }
      canvas.showStatus(placeText(canvas, sources, readings, pictures));
    } catch (error) {
      // A stop is the user's own choice and is not logged, but its sentence still goes to the
      // status line.
      if (!signal.aborted) console.error("[ResearchCanvas] Convert to LaTeX failed:", error);
      canvas.showStatus(messageOf(error) || "Handwriting conversion failed.");
    }
  });
}

function sourcesOf(strokes: InkStroke[], pictures: CanvasObject[]): Source[] {
  // Null without strokes, and then no ink source is added.
  const ink = objectsBox(strokes);
  const sources: Source[] = pictures.map((picture) => ({
    kind: "image",
    x: picture.x,
    y: picture.y,
    strokes: [],
    picture: () => downscaleImageObject(picture),
  }));
  if (ink) {
    sources.push({
      kind: "ink",
      x: ink.x,
      y: ink.y,
      strokes,
      picture: async () => rasteriseSketchObjects(strokes),
    });
  }
  // Top to bottom, then left to right. Ink at y 40 comes after a picture at y 10, and at equal y
  // the smaller x goes first. The texts are joined in this order.
  return sources.sort((a, b) => a.y - b.y || a.x - b.x);
}

async function read({ place }: Canvas, source: Source, selected: CanvasObject[]): Promise<Reading> {
  const imageBase64 = await source.picture();
  // Returned rather than thrown, so one bad picture does not end the reading of the rest.
  if (!imageBase64) {
    return {
      failure:
        source.kind === "ink"
          ? "Could not read those strokes."
          : "Could not read that image. Try re-cropping it from the PDF.",
    };
  }
  const recognize = bridge().notebookRecognizeInk;
  if (!recognize) return { failure: "Handwriting could not be recognized." };
  // Points are stored relative to their stroke and are sent in page coordinates: point (3, 4) of a
  // stroke at (10, 20) becomes (13, 24). The flat list no longer shows where a stroke ends, but
  // selectedObjects carries the strokes themselves.
  const ink =
    source.kind === "ink"
      ? {
          points: source.strokes.flatMap((stroke) =>
            pointsOf(stroke).map(([x, y]) => [stroke.x + x, stroke.y + y]),
          ),
          selectedObjects: selected.filter(isStroke),
        }
      : {};
  const answer = await recognize({
    mode: "markdown",
    strokeData: { ...ink, imageBase64 },
    filePath: place.filePath,
  });
  if (!answer.success) return { failure: answer.error || "Handwriting could not be recognized." };
  const text = recognitionToMarkdown(answer.data);
  return text
    ? { text, engine: answer.data.engine }
    : { failure: "Nothing readable was found in that selection." };
}

/** Puts what was read on the page as it is now, and answers what to say about it. */
function placeText(canvas: Canvas, sources: Source[], readings: Reading[], pictures: CanvasObject[]): string {
  const texts = readings.flatMap((reading) => ("text" in reading ? [reading.text] : []));
  const failures = readings.flatMap((reading) => ("failure" in reading ? [reading.failure] : []));
  // With nothing read the page stays as it is, and the last failure stands for all of them.
  if (texts.length === 0) return failures.at(-1) ?? "Nothing readable was found in that selection.";

  // Only ink that was read may leave the page.
  const readInk = sources.flatMap((source, index) =>
    "text" in (readings[index] ?? {}) ? source.strokes.map((stroke) => stroke.id) : [],
  );
  const ids = new Set(readInk);
  const present = canvas.objects.onPage();
  // Taken from the page as it is now, so a stroke erased during the reading is not kept in the
  // block and cannot come back through "Back to ink".
  const replaced = present.filter((object) => ids.has(object.id)).filter(isStroke);
  // The size check lets a run that read only pictures through, since it has no strokes to replace.
  // If some of the strokes are still there, the text is placed and replaces those.
  if (ids.size > 0 && replaced.length === 0) {
    return "The handwriting changed while it was being read, so nothing was replaced. Try again.";
  }
  const text = texts.join("\n\n");
  const place = placeFor(sources, pictures);
  const id = `obj_latex_${Date.now()}`;
  // Removing the strokes and adding the text form one step, so one undo reverses both. The height
  // grows with the text: 300 characters give 140 + 100 = 240, and from about 1140 characters on it
  // stays at 520. inkBox records the starting place, from which strokesBack works out how far the
  // block has moved.
  canvas.objects.recordStep((list) => [
    ...list.filter((object) => !ids.has(object.id)),
    {
      id,
      type: "paragraph",
      ...place,
      width: 520,
      height: Math.min(520, Math.round(140 + text.length / 3)),
      zIndex: list.length + 1,
      content: { text, isRich: true, inkStrokes: replaced, inkBox: place, sourceCount: sources.length },
      isEditing: false,
      createdAt: nowInSeconds(),
    },
  ]);
  canvas.store.setState({ selection: [id], tool: "select", lasso: [] });

  // Failures carry no engine, so this names the one behind the last successful reading.
  const engine = engineName(
    readings.flatMap((reading) => ("engine" in reading ? [reading.engine] : [])).at(-1),
  );
  const done =
    sources.length > 1
      ? `Converted ${texts.length === 1 ? "1 item" : `${texts.length} items`} to Markdown Document (${engine}).`
      : `Converted to Markdown (${engine}). Tap to edit.`;
  return failures.length === 0 ? done : `${done} ${leftOver(sources, readings)}`;
}

function leftOver(sources: Source[], readings: Reading[]): string {
  // With the ink and two pictures unread, unread is 3 and pictures is 2, which gives "The
  // handwriting and 2 pictures could not be read and were left as they are."
  const unread = sources.filter((_, index) => "failure" in (readings[index] ?? {}));
  const pictures = unread.filter((source) => source.kind === "image").length;
  const names = [
    unread.length > pictures && "the handwriting",
    pictures > 0 && (pictures === 1 ? "one picture" : `${pictures} pictures`),
  ].filter(Boolean);
  const subject = names.join(" and ");
  const isOne = unread.length === 1;
  return `${subject[0]?.toUpperCase()}${subject.slice(1)} could not be read and ${isOne ? "was" : "were"} left as ${isOne ? "it is" : "they are"}.`;
}

/** Where the ink began; below the pictures when there are any, since they stay. */
function placeFor(sources: Source[], pictures: CanvasObject[]): { x: number; y: number } {
  // Without pictures the ink is the sole source, so the first one is its top left corner.
  if (pictures.length === 0) return { x: sources[0]?.x ?? 0, y: sources[0]?.y ?? 0 };
  // Takes the leftmost edge and the lowest bottom of all selected pictures, read or not. Bottoms
  // at 150 and 220 put the text at y 236.
  const boxes = pictures.map(blockBounds);
  return {
    x: Math.min(...boxes.map((box) => box.x)),
    y: Math.max(...boxes.map((box) => box.y + box.height)) + 16,
  };
}
