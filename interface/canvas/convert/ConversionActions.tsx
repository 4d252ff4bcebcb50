/*
 * Offers actions on the selection according to what it holds: strokes can become a figure, an SVG
 * or Markdown, pictures can become Markdown, blocks made from strokes can go back to ink, and text
 * can be copied as LaTeX. The clicks hand the canvas and the objects to functions in the
 * neighbouring modules, which change the page and report through the status line. Progress comes
 * back through the busy names "convert" and "redraw" in the canvas state. Those names must match
 * the ones given to whileBusy, because the stop button passes them to canvas.stop.
 */
import { Check, Copy, FileText, ImageIcon, PenLine, Spline, CircleStop } from "lucide-react";
import { copyText } from "../../shared/clipboard/clipboard";
import { Button, IconButton } from "../../shared/controls";
import { useAsyncAction } from "../../shared/notices";
import { blocksToLatex } from "../blocks";
import { isStroke, type CanvasObject } from "../model/objects";
import { useCanvas, useCanvasState } from "../state/canvas";
import { convertInkToText } from "./convertInkToText";
import { backToInk, keepAsFigure, redrawAsSvg } from "./figures";
import { hasInkOrigin } from "./ink";

/** What turns a selection into something else, and back. */
export function ConversionActions({ selected }: { selected: CanvasObject[] }) {
  const canvas = useCanvas();
  const isConverting = useCanvasState((state) => state.busyWith.has("convert"));
  // The two kinds of work are tracked apart. When both are running, the stop button ends the
  // conversion first, and a second press then ends the redrawing.
  const isRedrawing = useCanvasState((state) => state.busyWith.has("redraw"));
  // The LaTeX is built inside the callback, so rendering the buttons does not cost a conversion.
  const copy = useAsyncAction(() => copyText(blocksToLatex(selected)));
  const hasInk = selected.some(isStroke);
  // An image block without a src does not count; convertInkToText filters by the same test, so the
  // button is not offered for blocks that it would drop.
  const hasPicture = selected.some((object) => object.type === "image" && object.content.src);
  const hasText = selected.some(({ content }) => Boolean(content.latex) || Boolean(content.text));
  const [only] = selected;
  // Going back to ink works on one block at a time. With two blocks selected this is null, and a
  // bare stroke never qualifies because hasInkOrigin turns sketches down.
  const inkSource = selected.length === 1 && only && hasInkOrigin(only) ? only : null;
  return (
    <>
      {hasInk && (
        <>
          <Button
            small
            look="quiet"
            icon={ImageIcon}
            disabled={isConverting}
            data-tip="Keep this drawing as a picture — it goes into the paper as a figure and is never read as text"
            onClick={() => keepAsFigure(canvas, selected)}
          >
            <span className="@max-3xl:sr-only">Keep as figure</span>
          </Button>
          <Button
            small
            look="quiet"
            icon={Spline}
            busy={isRedrawing}
            disabled={isConverting}
            data-tip="Redraw this diagram as clean SVG with the AI model (Feynman diagrams, molecules, plots, circuits). Back to ink undoes it."
            onClick={() => void redrawAsSvg(canvas, selected)}
          >
            {isRedrawing ? "Redrawing…" : "Convert to SVG"}
          </Button>
        </>
      )}
      {inkSource && (
        <Button
          small
          look="quiet"
          icon={PenLine}
          data-tip="Turn this back into the handwriting it was made from"
          onClick={() => backToInk(canvas, inkSource)}
        >
          Back to ink
        </Button>
      )}
      {(hasInk || hasPicture) && (
        <Button
          small
          look="quiet"
          icon={FileText}
          busy={isConverting}
          data-tip={
            hasInk
              ? "Convert handwriting into a formatted Markdown document (with inline $math$ & headings)"
              : "Transcribe clipping into a formatted Markdown document"
          }
          onClick={() => void convertInkToText(canvas, selected)}
        >
          {isConverting ? "Converting..." : "Convert to Markdown"}
        </Button>
      )}
      {(isConverting || isRedrawing) && (
        <IconButton
          icon={CircleStop}
          label="Stop waiting for the model"
          onClick={() => canvas.stop(isConverting ? "convert" : "redraw")}
        />
      )}
      {hasText && (
        <Button
          small
          look="quiet"
          icon={copy.state === "done" ? Check : Copy}
          data-tip="Copy LaTeX code of selected item to clipboard"
          onClick={() => void copy.run()}
        >
          {copy.state === "done" ? "Copied!" : "Copy LaTeX"}
        </Button>
      )}
    </>
  );
}
