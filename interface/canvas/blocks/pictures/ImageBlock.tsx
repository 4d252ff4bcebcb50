import { ImageOff } from "lucide-react";
import { useMemo } from "react";
import { TextField } from "../../../shared/controls";
import { normalizeSvg, svgDataUrl } from "../../../shared/pictures";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import { RichText } from "../text/RichText";
import { Picture } from "./Picture";
import { SvgEditor } from "./SvgEditor";

export type ImageContent = {
  src?: string;
  /** The source of a drawing; `src` then holds a picture of it. */
  svg?: string;
  /** Names the drawing that `src` was made from. */
  rasterOf?: string;
  caption?: string;
  /** The caption is rich text of the linked LaTeX document. */
  texFigure?: boolean;
};

export function ImageBlock({ block, isSelected }: BlockViewProps<ImageContent>) {
  const { src = "", svg, caption = "", texFigure } = block.content;
  const { objects } = useCanvas();
  const drawing = useMemo(() => {
    const checked = svg ? normalizeSvg(svg) : null;
    return checked?.ok ? svgDataUrl(checked.svg) : null;
  }, [svg]);
  if (typeof svg === "string" && block.isEditing) return <SvgEditor block={block} isSelected={isSelected} />;
  return (
    // Without the frame's inner space, so that a drawing stays exactly where it was when it became a picture.
    <figure className="-m-2 flex flex-col gap-1.5">
      <Picture
        source={drawing ?? src}
        alt={caption || "Canvas Image"}
        height={block.height}
        className="w-full object-contain"
      >
        <div
          className="flex flex-col items-center justify-center gap-1 rounded-md bg-desk text-secondary text-faint"
          style={{ height: block.height }}
        >
          <ImageOff size={20} strokeWidth={1.5} aria-hidden />
          No Image Loaded
        </div>
      </Picture>
      {block.isEditing ? (
        <div className="p-2 pt-0">
          <TextField
            label="Image caption"
            hideLabel
            autoFocus={isSelected}
            placeholder="Image caption..."
            value={caption}
            onChange={(event) => objects.editContent(block.id, { caption: event.target.value })}
            onKeyDown={(event) => {
              if (event.key === "Enter") objects.toggleEditing(block.id, false);
            }}
          />
        </div>
      ) : (
        caption !== "" && (
          <figcaption className="px-2 pb-1 text-center text-control text-soft">
            {texFigure ? <RichText text={caption} /> : <i>{caption}</i>}
          </figcaption>
        )
      )}
    </figure>
  );
}
