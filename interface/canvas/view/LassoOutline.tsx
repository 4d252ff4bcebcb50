/*
 * Draws the lasso's path as a dashed, self-closing polygon, multiplying its page coordinates by
 * the zoom; below two points there is nothing to draw.
 */
import { useCanvasState } from "../state/canvas";

export function LassoOutline() {
  const path = useCanvasState((state) => state.lasso);
  const zoom = useCanvasState((state) => state.zoom);
  if (path.length < 2) return null;
  return (
    <svg className="pointer-events-none absolute inset-0 h-full w-full" aria-hidden>
      <polygon
        points={path.map(([x, y]) => `${x * zoom},${y * zoom}`).join(" ")}
        className="fill-indigo-500/12 stroke-indigo-500"
        strokeWidth={2}
        strokeDasharray="4 4"
      />
    </svg>
  );
}
