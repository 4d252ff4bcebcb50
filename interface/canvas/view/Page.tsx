/*
 * Renders the scrolling page and ties the ink, pointer and zoom handling, which work on DOM
 * elements directly, to its lifetime. React draws the blocks, lasso and section headers, while
 * InkLayers gets an element of its own to fill. The page's size and dots are scaled by the zoom
 * held in the canvas state.
 */
import { useLayoutEffect, useRef } from "react";
import { classNames } from "../../shared/controls";
import { InkLayers } from "../ink/InkLayers";
import { installPointers } from "../ink/pointers";
import { installZooming } from "../ink/zooming";
import { useCanvas, useCanvasState } from "../state/canvas";
import type { Tool } from "../state/canvasState";
import { BlockLayer } from "./BlockLayer";
import { LassoOutline } from "./LassoOutline";
import { SectionChrome } from "./SectionChrome";

/**
 * Spacing at zoom 1; at zoom 2 the dots lie 48 pixels apart.
 */
const DOTS = 24;
/**
 * The touch classes matter as much as the cursors: with select, a finger pans the page natively,
 * while the other tools turn that off so that the browser does not take over a stroke as a scroll.
 */
const CURSORS: Record<Tool, string> = {
  select: "cursor-default touch-pan-x touch-pan-y",
  pen: "cursor-cell touch-none",
  lasso: "cursor-cell touch-none",
  eraser: "cursor-crosshair touch-none",
};

/** The endless page. From below: its dots, the blocks, the ink, the lasso and the sections' headers. */
export function Page() {
  const canvas = useCanvas();
  const tool = useCanvasState((state) => state.tool);
  const zoom = useCanvasState((state) => state.zoom);
  const width = useCanvasState((state) => state.page.width);
  const height = useCanvasState((state) => state.page.height);
  const scroller = useRef<HTMLDivElement>(null);
  const inkRoot = useRef<HTMLDivElement>(null);

  // Runs once the elements exist and before the browser paints. It depends on the canvas alone, so
  // changing tool or zoom does not tear the handlers down.
  useLayoutEffect(() => {
    const view = scroller.current;
    if (!view || !inkRoot.current) return;
    canvas.viewport.attach(view);
    const ink = new InkLayers(canvas, inkRoot.current);
    const surface = { canvas, ink };
    const pointers = installPointers(view, surface);
    // Comes after the pointers because zooming is given their drop function.
    const removeZooming = installZooming(view, surface, pointers.drop);
    // Resizing and scrolling both go through the same schedule function.
    const sizes = new ResizeObserver(ink.schedule);
    sizes.observe(view);
    view.addEventListener("scroll", ink.schedule, { passive: true });
    return () => {
      // Needs the very function that was added, so schedule must stay the same reference for the
      // life of the ink layers.
      view.removeEventListener("scroll", ink.schedule);
      sizes.disconnect();
      removeZooming();
      pointers.remove();
      // Closed only after everything that could still call schedule or use the surface has been
      // removed.
      ink.close();
      canvas.viewport.attach(null);
    };
  }, [canvas]);

  return (
    <div
      ref={scroller}
      tabIndex={-1}
      role="application"
      aria-label="Notebook page"
      className={classNames("@container h-full overflow-auto bg-page outline-none", CURSORS[tool])}
    >
      <div
        className="relative min-h-full min-w-full origin-top-left overflow-clip"
        style={{
          width: width * zoom,
          height: height * zoom,
          backgroundImage: "radial-gradient(circle, rgb(100 116 139 / 0.35) 1px, transparent 1px)",
          backgroundSize: `${DOTS * zoom}px ${DOTS * zoom}px`,
        }}
      >
        <BlockLayer />
        <div ref={inkRoot} data-ink className="pointer-events-none absolute inset-0" />
        <LassoOutline />
        <SectionChrome />
      </div>
    </div>
  );
}
