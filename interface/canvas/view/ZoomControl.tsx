/*
 * Shows the store's zoom as a whole percentage and asks the viewport for a new one. No bounds are
 * applied here: the sum goes to `setZoom` as it is.
 */
import { Minus, Plus } from "lucide-react";
import { Button, IconButton } from "../../shared/controls";
import { useCanvas, useCanvasState } from "../state/canvas";

/**
 * Added, not multiplied: at 1 a click on plus asks for 1.2.
 */
const STEP = 0.2;

export function ZoomControl() {
  const { viewport } = useCanvas();
  const zoom = useCanvasState((state) => state.zoom);
  return (
    <div className="absolute bottom-4 left-4 z-30 flex items-center rounded-lg border border-edge bg-page shadow-sm">
      <IconButton icon={Minus} label="Zoom out" onClick={() => viewport.setZoom(zoom - STEP)} />
      <Button
        small
        look="quiet"
        data-tip="Reset to 100%"
        onClick={() => viewport.setZoom(1)}
        className="w-12 tabular-nums"
      >
        {Math.round(zoom * 100)}%
      </Button>
      <IconButton icon={Plus} label="Zoom in" onClick={() => viewport.setZoom(zoom + STEP)} />
    </div>
  );
}
