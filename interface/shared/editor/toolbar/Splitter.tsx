import { useRef, type KeyboardEvent, type PointerEvent } from "react";
import { accentPalette, type AccentName } from "../../accents/accents";
import { classNames } from "../../controls";

const KEY_STEP = 24;

/**
 * A rule between two areas that can be moved. It tells by how many pixels, and its owner keeps the areas
 * within bounds.
 */
export function Splitter({
  axis,
  label,
  onDrag,
  accent = "sky",
}: {
  /** "x" parts left from right, "y" upper from lower. */
  axis: "x" | "y";
  label: string;
  onDrag(delta: number): void;
  accent?: AccentName;
}) {
  const last = useRef(0);
  const place = (event: PointerEvent): number => (axis === "x" ? event.clientX : event.clientY);

  function onPointerMove(event: PointerEvent<HTMLElement>): void {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    const now = place(event);
    if (now !== last.current) onDrag(now - last.current);
    last.current = now;
  }

  function onKeyDown(event: KeyboardEvent): void {
    const [less, more] = axis === "x" ? ["ArrowLeft", "ArrowRight"] : ["ArrowUp", "ArrowDown"];
    if (event.key !== less && event.key !== more) return;
    event.preventDefault();
    onDrag(event.key === less ? -KEY_STEP : KEY_STEP);
  }

  return (
    <div
      role="separator"
      aria-orientation={axis === "x" ? "vertical" : "horizontal"}
      aria-label={label}
      tabIndex={0}
      // Captured, the pointer keeps its cursor and selects no text wherever it goes.
      onPointerDown={(event) => {
        event.preventDefault();
        event.currentTarget.setPointerCapture(event.pointerId);
        last.current = place(event);
      }}
      onPointerMove={onPointerMove}
      onKeyDown={onKeyDown}
      className={classNames(
        "relative z-10 shrink-0 touch-none bg-hairline after:absolute",
        axis === "x"
          ? "w-px cursor-col-resize after:inset-y-0 after:-inset-x-1"
          : "h-px cursor-row-resize after:inset-x-0 after:-inset-y-1",
        axis === "x" ? "hover:w-[3px]" : "hover:h-[3px]",
        accentPalette[accent].splitterHover,
      )}
    />
  );
}
