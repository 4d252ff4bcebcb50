/*
 * Edits the source of an SVG block and shows the resulting picture, or the parse error, under the
 * text. Typing goes through `objects.editContent` into the block's content and comes back as
 * `svg`, so the component keeps no copy of its own. The Done button ends editing by way of the
 * block's editing flag.
 */
import { ImageIcon } from "lucide-react";
import { useDeferredValue, useMemo } from "react";
import { Button, TextArea, TextField } from "../../../shared/controls";
import { normalizeSvg, svgDataUrl, svgPlaceholder } from "../../../shared/pictures";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import type { ImageContent } from "./ImageBlock";

/** The source of a drawing with its picture below. */
export function SvgEditor({ block, isSelected }: BlockViewProps<ImageContent>) {
  const { objects } = useCanvas();
  const { svg = "", caption = "" } = block.content;
  // The text area shows `svg` at once, while the preview may lag behind it, so a large drawing
  // does not hold up typing.
  const shown = useDeferredValue(svg);
  // Keyed on the deferred text, so the urgent render after a keystroke reuses the last result
  // instead of parsing again.
  const drawing = useMemo(() => normalizeSvg(shown), [shown]);
  return (
    <div className="flex flex-col gap-2">
      <div className="flex items-center gap-1.5 text-secondary font-medium text-soft">
        <ImageIcon size={14} aria-hidden /> SVG
      </div>
      <TextArea
        label="SVG source"
        hideLabel
        autoFocus={isSelected}
        value={svg}
        rows={6}
        spellCheck={false}
        placeholder={'<svg viewBox="0 0 100 100">…</svg>'}
        onFocus={(event) => {
          // Untouched sample text is selected whole, so the first key replaces it; in any other
          // source the cursor stays where it was put.
          if (svg === svgPlaceholder) event.target.select();
        }}
        onChange={(event) => objects.editContent(block.id, { svg: event.target.value })}
        className="max-h-72 font-mono text-secondary"
      />
      {drawing.ok ? (
        <img src={svgDataUrl(drawing.svg)} alt="SVG preview" className="max-h-72 w-full object-contain" />
      ) : (
        <p role="alert" className="text-secondary text-red-700">
          {drawing.error}
        </p>
      )}
      <div className="flex items-center gap-2">
        <div className="min-w-0 flex-1">
          <TextField
            label="Caption"
            hideLabel
            placeholder="Caption..."
            value={caption}
            onChange={(event) => objects.editContent(block.id, { caption: event.target.value })}
          />
        </div>
        <Button small onClick={() => objects.toggleEditing(block.id, false)}>
          Done
        </Button>
      </div>
    </div>
  );
}
