import { X } from "lucide-react";
import { IconButton } from "../../shared/controls";
import { ShareLastExport } from "../export";
import { useCanvas, useCanvasState } from "../state/canvas";

/** One line that says what happens on the page, while there is something to say. */
export function StatusBar() {
  const { dismiss } = useCanvas();
  const status = useCanvasState((state) => state.status);
  const hasExport = useCanvasState((state) => state.lastExport !== null);
  if (status === "") return null;
  return (
    <div
      role="status"
      className="flex h-8 shrink-0 items-center gap-2 border-b border-amber-200 bg-amber-50 pr-1 pl-3 text-secondary text-amber-950"
    >
      <span className="min-w-0 flex-1 truncate" title={status}>
        {status}
      </span>
      {hasExport && ShareLastExport && <ShareLastExport />}
      <IconButton small icon={X} label="Dismiss" onClick={dismiss} />
    </div>
  );
}
