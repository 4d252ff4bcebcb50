/*
 * Draws a shape block and, while it is selected, a bar below it for colour, stroke width and
 * direction. The buttons hold no state: each writes one field into the block's content, and the
 * new content redraws both the shape and the pressed marks.
 */
import { useInkPalette } from "../../../shared/inkPalette";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import { ShapeView, type ShapeContent } from "./ShapeView";

/**
 * In pixels. A stored width that is not listed still draws, but no button shows as pressed.
 */
const WIDTHS = [2, 3, 5, 8];

export function ShapeBlock({ block, isSelected }: BlockViewProps<ShapeContent>) {
  // Content may lack any field, so the defaults for drawing are filled in here and are not written
  // back to the block.
  const { kind = "rect", stroke = "#1c2536", strokeWidth = 3, flipped } = block.content;
  return (
    <>
      <ShapeView {...{ id: block.id, kind, stroke, strokeWidth, flipped }} height={block.height} />
      {isSelected && <ShapeControls block={block} isSelected />}
    </>
  );
}

function ShapeControls({ block }: BlockViewProps<ShapeContent>) {
  const { objects } = useCanvas();
  const pens = useInkPalette();
  // `stroke` has no default here, so no pen shows as pressed until a colour is stored. The width
  // falls back to 3 as in the drawing, which marks that button.
  const { kind = "rect", stroke, strokeWidth = 3, flipped } = block.content;
  const patch = (change: ShapeContent): void => objects.patchContent(block.id, change);
  // Flipping a rectangle or an ellipse would change nothing to see, so the button is for arrows
  // and lines alone.
  const hasDiagonal = kind === "arrow" || kind === "line";
  return (
    <div
      data-no-drag
      className="absolute top-full left-0 z-10 mt-2 flex w-max items-center gap-1 rounded-md border border-edge bg-page p-0.5 text-secondary shadow-sm"
    >
      {pens.map((pen) => (
        <button
          key={pen.id}
          type="button"
          aria-label={pen.label}
          data-tip={pen.label}
          aria-pressed={pen.value === stroke}
          onClick={() => patch({ stroke: pen.value })}
          className="group flex size-6 items-center justify-center rounded hover:bg-ink/6"
        >
          <span
            className="size-3.5 rounded-full ring-offset-1 group-aria-pressed:size-4 group-aria-pressed:ring-2 group-aria-pressed:ring-ink/70"
            style={{ background: pen.value }}
          />
        </button>
      ))}
      {WIDTHS.map((width) => (
        <button
          key={width}
          type="button"
          data-tip={`${width} px stroke`}
          aria-pressed={strokeWidth === width}
          onClick={() => patch({ strokeWidth: width })}
          className="size-6 rounded text-soft hover:bg-ink/6 aria-pressed:bg-emerald-100 aria-pressed:text-emerald-900"
        >
          {width}
        </button>
      ))}
      {hasDiagonal && (
        <button
          type="button"
          data-tip="Flip the diagonal"
          onClick={() => patch({ flipped: !flipped })}
          className="h-6 rounded px-1.5 text-soft hover:bg-ink/6"
        >
          FLIP
        </button>
      )}
    </div>
  );
}
