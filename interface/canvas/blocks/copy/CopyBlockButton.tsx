/*
 * Shows a small button that puts a block's LaTeX source on the clipboard and turns its icon into a
 * tick when that is done.
 */
import { Check, Copy } from "lucide-react";
import { copyText } from "../../../shared/clipboard/clipboard";
import { IconButton } from "../../../shared/controls";
import { useAsyncAction } from "../../../shared/notices";
import type { CanvasObject } from "../../model/objects";
import { blockToLatex } from "./blockToLatex";

/** For blocks that are text themselves; the selection's own button copies the others. */
export function CopyBlockButton({ block }: { block: CanvasObject }) {
  // The source is made at the click, not at each render. The hook has to stand before the early
  // return, as React needs the same hooks in every render.
  const copy = useAsyncAction(() => copyText(blockToLatex(block)));
  const { latex, text, url } = block.content;
  if (!latex && !text && !url) return null;
  return (
    <IconButton
      small
      icon={copy.state === "done" ? Check : Copy}
      label="Copy as LaTeX source"
      onClick={() => void copy.run()}
    />
  );
}
