/*
 * Shows a block's LaTeX as display math, or a text field with a live preview while the block is
 * edited. Each keystroke goes to the canvas objects, so finishing merely ends the editing state
 * and has nothing left to save.
 */
import { Check } from "lucide-react";
import { useDeferredValue } from "react";
import { IconButton, TextField } from "../../../shared/controls";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import { selectSample } from "../insert/samples";
import { DisplayMath } from "./Formula";

export function EquationBlock({ block, isSelected }: BlockViewProps<{ latex?: string }>) {
  const { objects } = useCanvas();
  const { latex = "" } = block.content;
  // Lets React keep the field responsive while the preview catches up. The hook must stand above
  // the early return, because isEditing can change between renders and the order of hooks may not.
  const shown = useDeferredValue(latex);
  const finish = (): void => objects.toggleEditing(block.id, false);
  if (!block.isEditing) {
    const isEmpty = latex.trim() === "";
    return (
      <div
        data-export-ignore={isEmpty || undefined}
        className="overflow-x-auto overflow-y-hidden py-1 text-center text-reading"
      >
        <DisplayMath tex={isEmpty ? "\\text{Empty Equation}" : latex} />
      </div>
    );
  }
  return (
    <div className="flex flex-col gap-2">
      <div className="flex items-center gap-1">
        <div className="min-w-0 flex-1">
          <TextField
            label="LaTeX formula"
            hideLabel
            autoFocus={isSelected}
            value={latex}
            placeholder="e.g. \partial_t P = D \nabla^2 P"
            onFocus={selectSample}
            onChange={(event) => objects.editContent(block.id, { latex: event.target.value })}
            onKeyDown={(event) => {
              // While an input method is composing, Enter confirms the composed characters and
              // must not close the editor.
              if (event.key === "Enter" && !event.nativeEvent.isComposing) finish();
            }}
            className="font-mono"
          />
        </div>
        <IconButton icon={Check} label="Render Math Formula" onClick={finish} />
      </div>
      <div className="overflow-x-auto overflow-y-hidden py-1 text-center text-reading">
        <DisplayMath tex={shown.trim() === "" ? "\\text{Formula}" : shown} />
      </div>
    </div>
  );
}
