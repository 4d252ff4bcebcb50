import { useCallback, useState, type DragEvent } from "react";
import { tabs as change } from "./useTabs";

const TAB_DATA = "application/x-quillmar-tab";

/** Reorders the strip by dragging. Only tabs of this strip are taken. */
export function useTabDrag(): {
  dragged: string | null;
  /** The gap where the tab would land; 0 stands before the first tab. */
  gap: number | null;
  onDragStart(event: DragEvent, id: string): void;
  /** For the strip itself: what the events of its tabs come to. */
  strip: { onDragOver(event: DragEvent): void; onDrop(event: DragEvent): void; onDragEnd(): void };
} {
  const [dragged, setDragged] = useState<string | null>(null);
  const [gap, setGap] = useState<number | null>(null);

  const onDragStart = useCallback((event: DragEvent, id: string) => {
    event.dataTransfer.setData(TAB_DATA, id);
    event.dataTransfer.effectAllowed = "move";
    setDragged(id);
  }, []);

  function end(): void {
    setDragged(null);
    setGap(null);
  }

  return {
    dragged,
    gap,
    onDragStart,
    strip: {
      onDragOver(event) {
        const target = event.target instanceof Element ? event.target.closest("[data-tab]") : null;
        if (dragged === null || !target) return;
        event.preventDefault();
        const box = target.getBoundingClientRect();
        const index = [...event.currentTarget.querySelectorAll("[data-tab]")].indexOf(target);
        setGap(event.clientX < box.left + box.width / 2 ? index : index + 1);
      },
      onDrop(event) {
        if (dragged === null || gap === null) return;
        event.preventDefault();
        change.move(dragged, gap);
        end();
      },
      onDragEnd: end,
    },
  };
}
