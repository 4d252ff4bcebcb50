import type { KeyboardEvent, PointerEvent } from "react";
import { tabs as change, useTabs } from "../tabs/useTabs";

const KEY_STEP = 0.05;

/** Shares the width of the element around it between the two sides of the split. */
export function SplitDivider() {
  const ratio = useTabs((state) => state.split?.ratio ?? 0.5);

  function onPointerMove(event: PointerEvent<HTMLElement>): void {
    const box = event.currentTarget.parentElement?.getBoundingClientRect();
    if (!event.currentTarget.hasPointerCapture(event.pointerId) || !box || box.width === 0) return;
    change.setSplitRatio((event.clientX - box.left) / box.width);
  }

  function onKeyDown(event: KeyboardEvent): void {
    const step = event.key === "ArrowLeft" ? -KEY_STEP : event.key === "ArrowRight" ? KEY_STEP : 0;
    if (step !== 0) change.setSplitRatio(ratio + step);
  }

  return (
    <div
      role="separator"
      aria-orientation="vertical"
      aria-label="Width of the two sides"
      aria-valuenow={Math.round(ratio * 100)}
      aria-valuemin={15}
      aria-valuemax={85}
      tabIndex={0}
      data-tip="Drag to resize · double-click to even out"
      // Captured, the pointer stays here while it moves over embedded pages and editors.
      onPointerDown={(event) => event.currentTarget.setPointerCapture(event.pointerId)}
      onPointerMove={onPointerMove}
      onDoubleClick={() => change.setSplitRatio(0.5)}
      onKeyDown={onKeyDown}
      className="order-2 w-1.5 shrink-0 cursor-col-resize touch-none bg-desk hover:bg-emerald-400"
    />
  );
}
