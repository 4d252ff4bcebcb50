import { useEffect, useState, type KeyboardEvent, type RefObject } from "react";
import { tabs as change, useTabs } from "../tabs/useTabs";

const KEY_STEP = 0.05;

/** Shares the width between the two sides of the split. */
export function SplitDivider({ area }: { area: RefObject<HTMLElement | null> }) {
  const ratio = useTabs((state) => state.split?.ratio ?? 0.5);
  const [isDragged, setIsDragged] = useState(false);

  useEffect(() => {
    if (!isDragged) return;
    const move = (event: PointerEvent): void => {
      const box = area.current?.getBoundingClientRect();
      if (box && box.width > 0) change.setSplitRatio((event.clientX - box.left) / box.width);
    };
    const end = (): void => setIsDragged(false);
    window.addEventListener("pointermove", move);
    window.addEventListener("pointerup", end);
    window.addEventListener("pointercancel", end);
    window.addEventListener("blur", end);
    return () => {
      window.removeEventListener("pointermove", move);
      window.removeEventListener("pointerup", end);
      window.removeEventListener("pointercancel", end);
      window.removeEventListener("blur", end);
    };
  }, [area, isDragged]);

  function onKeyDown(event: KeyboardEvent): void {
    const step = event.key === "ArrowLeft" ? -KEY_STEP : event.key === "ArrowRight" ? KEY_STEP : 0;
    if (step !== 0) change.setSplitRatio(ratio + step);
  }

  return (
    <>
      <div
        role="separator"
        aria-orientation="vertical"
        aria-label="Width of the two sides"
        aria-valuenow={Math.round(ratio * 100)}
        aria-valuemin={15}
        aria-valuemax={85}
        tabIndex={0}
        data-tip="Drag to resize · double-click to even out"
        onPointerDown={() => setIsDragged(true)}
        onDoubleClick={() => change.setSplitRatio(0.5)}
        onKeyDown={onKeyDown}
        className="order-2 w-1.5 shrink-0 cursor-col-resize bg-desk hover:bg-emerald-400"
      />
      {/* Keeps embedded pages and editors from taking the pointer. */}
      {isDragged && <div className="absolute inset-0 z-50 cursor-col-resize" />}
    </>
  );
}
