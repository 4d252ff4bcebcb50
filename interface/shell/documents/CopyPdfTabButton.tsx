/*
 * Offers to copy a PDF as a file, with the progress and outcome shown on the button itself.
 * useAsyncAction runs the copy and supplies the state that chooses icon, label and tip.
 */
import { Check, CircleAlert, Copy } from "lucide-react";
import { bridge } from "../../shared/bridge/bridge";
import { copyPdfFile, pasteKeyLabel } from "../../shared/clipboard/clipboard";
import { Button } from "../../shared/controls";
import { useAsyncAction } from "../../shared/notices";

/** Puts the PDF itself on the clipboard, where the host can do that. */
export function CopyPdfTabButton({ filePath }: { filePath: string }) {
  // Stands before the early return because React needs the same hooks in the same order on every
  // render.
  const { state, error, run } = useAsyncAction(() => copyPdfFile(filePath));
  if (!bridge().copyPdfToClipboard) return null;
  const failed = state === "failed";
  return (
    <Button
      look="quiet"
      small
      icon={failed ? CircleAlert : state === "done" ? Check : Copy}
      busy={state === "busy"}
      onClick={run}
      data-tip={
        failed
          ? `Could not copy the PDF${error && `: ${error}`}`
          : `Copy this PDF as a file. Then ${pasteKeyLabel} in Claude, ChatGPT or the chat attaches it`
      }
    >
      {failed ? "Failed" : state === "done" ? "Copied" : "Copy PDF"}
    </Button>
  );
}
