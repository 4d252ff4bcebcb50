/*
 * Shows a text block as formatted text, or as a text area with a preview below it while it is
 * edited. Typing is written straight to the block's content, and the Done button only leaves the
 * editing state.
 */
import { useDeferredValue } from "react";
import { Button, TextArea } from "../../../shared/controls";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import { selectSample } from "../insert/samples";
import { RichText } from "./RichText";

type ParagraphContent = { text?: string; format?: string; texBlockId?: string };

export function ParagraphBlock({ block, isSelected }: BlockViewProps<ParagraphContent>) {
  // A texBlockId, whatever its value, turns on the joining of soft line breaks in Markdown:
  // "one\ntwo" then reads "one two". Text in the "latex" format is not affected, as RichText does
  // not pass the setting on.
  const { text = "", format, texBlockId } = block.content;
  // The editor is a component of its own, so its hooks run only while editing and this early
  // return skips none.
  if (block.isEditing) return <ParagraphEditor block={block} isSelected={isSelected} />;
  return (
    <div className="text-reading">
      {text === "" ? (
        <span data-export-ignore className="text-faint">
          Empty text note
        </span>
      ) : (
        <RichText text={text} format={format} softBreaks={texBlockId !== undefined} />
      )}
    </div>
  );
}

function ParagraphEditor({ block, isSelected }: BlockViewProps<ParagraphContent>) {
  const { objects } = useCanvas();
  const { text = "", format } = block.content;
  // Typing goes first; the preview follows when there is time.
  const shown = useDeferredValue(text);
  // The field is bound to the current text and the preview to the deferred one, so the two can
  // differ briefly; a blank preview is left out.
  return (
    <div className="flex flex-col gap-2">
      <TextArea
        label="Text"
        hideLabel
        autoFocus={isSelected}
        value={text}
        placeholder="Write prose, and wrap maths in $…$ or $$…$$"
        onFocus={selectSample}
        onChange={(event) => objects.editContent(block.id, { text: event.target.value })}
        className="field-sizing-content max-h-120 min-h-16 resize-none!"
      />
      {shown.trim() !== "" && (
        <div className="max-h-80 overflow-y-auto border-t border-hairline pt-2 text-reading">
          <RichText text={shown} format={format} />
        </div>
      )}
      <div className="flex items-center gap-2">
        <span className="min-w-0 flex-1 truncate font-mono text-secondary text-faint">
          {"$inline$ · $$display$$ · \\begin{cases}…"}
        </span>
        <Button small onClick={() => objects.toggleEditing(block.id, false)}>
          Done
        </Button>
      </div>
    </div>
  );
}
