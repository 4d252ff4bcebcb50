import { useEffect, useState } from "react";
import { isStroke } from "../model/objects";
import { useCanvas, useCanvasState, type Canvas } from "../state/canvas";
import { isVisible } from "../model/visible";
import { bodyTopOf } from "../model/cells";
import { BlockFrame } from "./BlockFrame";

/** How far beyond the view blocks are ready, in heights of the view. */
const AHEAD = 1;

/**
 * The blocks near the view. Each section has a box of its own, so that its blocks need not be drawn
 * again when a section above grows.
 */
export function BlockLayer() {
  const layout = useCanvasState((state) => state.layout);
  const zoom = useCanvasState((state) => state.zoom);
  const ids = useNearbyBlocks();
  const { objects } = useCanvas();
  const sections = new Map<string, string[]>();
  for (const id of ids) {
    const section = objects.byId.get(id)?.cellId ?? "";
    sections.set(section, [...(sections.get(section) ?? []), id]);
  }
  return (
    <div className="absolute top-0 left-0 origin-top-left" style={{ transform: `scale(${zoom})` }}>
      {[...sections].map(([section, blocks]) => (
        <div key={section} className="absolute left-0" style={{ top: bodyTopOf(layout, section) }}>
          {blocks.map((id) => (
            <BlockFrame key={id} id={id} />
          ))}
        </div>
      ))}
    </div>
  );
}

function useNearbyBlocks(): string[] {
  const canvas = useCanvas();
  const [ids, setIds] = useState<string[]>([]);
  useEffect(() => {
    let frame = 0;
    const look = (): void => {
      frame = 0;
      // In a hidden tab nothing is near; the blocks stay for when it is shown again.
      if (canvas.viewport.visibleBox().height === 0) return;
      const next = nearbyBlocks(canvas);
      setIds((old) => (old.length === next.length && old.every((id, at) => id === next[at]) ? old : next));
    };
    const schedule = (): void => {
      frame ||= requestAnimationFrame(look);
    };
    const unsubscribe = canvas.store.subscribe((state, before) => {
      const isSame =
        state.objects === before.objects &&
        state.layout === before.layout &&
        state.zoom === before.zoom &&
        state.selection === before.selection;
      if (!isSame) schedule();
    });
    const scroller = canvas.viewport.scroller();
    scroller?.addEventListener("scroll", schedule, { passive: true });
    const sizes = new ResizeObserver(schedule);
    if (scroller) sizes.observe(scroller);
    schedule();
    return () => {
      cancelAnimationFrame(frame);
      unsubscribe();
      scroller?.removeEventListener("scroll", schedule);
      sizes.disconnect();
    };
  }, [canvas]);
  return ids;
}

/** In paint order. What is selected or edited stays, so that nothing typed loses its place. */
function nearbyBlocks({ store, viewport }: Canvas): string[] {
  const { objects, layout, selection } = store.getState();
  const { y: top, height } = viewport.visibleBox();
  const first = top - AHEAD * height;
  const last = top + (1 + AHEAD) * height;
  return objects.flatMap((object) => {
    if (isStroke(object) || !isVisible(object, layout)) return [];
    const y = object.y + bodyTopOf(layout, object.cellId);
    const isNear = y < last && y + (object.height || 150) > first;
    return isNear || object.isEditing || selection.includes(object.id) ? [object.id] : [];
  });
}
