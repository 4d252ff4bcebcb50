import { X } from "lucide-react";
import { useLayoutEffect } from "react";
import { IconButton } from "../../shared/controls";
import { ShareLastExport } from "../export";
import { useCanvas, useCanvasState } from "../state/canvas";

const HEIGHT = 32;

/** One line that says what happens on the page, while there is something to say. */
export function StatusBar() {
  const { dismiss, viewport } = useCanvas();
  const status = useCanvasState((state) => state.status);
  const hasExport = useCanvasState((state) => state.lastExport !== null);
  const isShown = status !== "";
  // The page stays under the pen while the line comes and goes.
  useLayoutEffect(() => {
    const scroller = viewport.scroller();
    if (!isShown || !scroller) return;
    scroller.scrollTop += HEIGHT;
    return () => {
      scroller.scrollTop -= HEIGHT;
    };
  }, [isShown, viewport]);
  if (!isShown) return null;
  return (
    <div
      role="status"
      style={{ height: HEIGHT }}
      className="flex shrink-0 items-center gap-2 border-b border-amber-200 bg-amber-50 pr-1 pl-3 text-secondary text-amber-950"
    >
      <span className="min-w-0 flex-1 truncate" title={status}>
        {status}
      </span>
      {hasExport && <ShareLastExport />}
      <IconButton small icon={X} label="Dismiss" onClick={dismiss} />
    </div>
  );
}
