/*
 * Turns a press on a block into a gesture that moves or resizes it. While the pointer travels only
 * a preview changes: a move shifts the block's frame by CSS, a resize fills `resizing` in the
 * store. The stored objects change once, in `end`, while `drop` just clears the preview. Without a
 * frame for the block there is no gesture.
 */
import { isFlowBlock } from "../model/flow";
import { toPage } from "../model/pageForm";
import { oncePerFrame, type Gesture, type Surface } from "./gesture";

const NARROWEST = 160;
const LOWEST = 80;

/** Moves one block. It joins the section under its new top and leaves the text column. */
export function startBlockMove({ canvas }: Surface, press: PointerEvent, id: string): Gesture | null {
  const frame = canvas.viewport.frameOf(id);
  const { zoom } = canvas.store.getState();
  if (!frame) return null;
  let dx = 0;
  let dy = 0;
  const show = oncePerFrame(() => {
    frame.dataset.moving = "";
    frame.style.translate = `${dx}px ${dy}px`;
  });
  const putDown = (): void => {
    show.cancel();
    frame.style.translate = "";
    delete frame.dataset.moving;
  };
  return {
    move(event) {
      // Pointer travel is in screen pixels and blocks are in page units: 30 pixels at zoom 1.5
      // move the block by 20.
      dx = Math.round((event.clientX - press.clientX) / zoom);
      dy = Math.round((event.clientY - press.clientY) / zoom);
      show();
    },
    end() {
      putDown();
      const stored = canvas.objects.byId.get(id);
      // A press without travel records no step, nor does a block that was removed meanwhile.
      if (!stored || (dx === 0 && dy === 0)) return;
      dy += canvas.sections.openAt(toPage(stored, canvas.store.getState().layout).y + dy);
      canvas.objects.recordStep((list) =>
        list.map((block) => {
          if (block.id !== id) return block;
          const moved = { ...block, x: block.x + dx, y: block.y + dy };
          return isFlowBlock(block) ? { ...moved, flow: false } : moved;
        }),
      );
    },
    drop: putDown,
  };
}

/** Resizes one block: "x" its width only, "xy" both ways. */
export function startBlockResize(
  { canvas }: Surface,
  press: PointerEvent,
  id: string,
  axis: string,
): Gesture | null {
  const frame = canvas.viewport.frameOf(id);
  const block = canvas.objects.byId.get(id);
  const { zoom } = canvas.store.getState();
  if (!frame || !block) return null;
  // A stored size of 0 counts as unset, so the measured one is taken.
  const start = { width: block.width || frame.offsetWidth, height: block.height || frame.offsetHeight };
  let size: { width: number; height?: number } | null = null;
  const show = oncePerFrame(() => canvas.store.setState({ resizing: size && { id, ...size } }));
  const stop = (): void => {
    show.cancel();
    canvas.store.setState({ resizing: null });
  };
  return {
    move(event) {
      const width = Math.round(start.width + (event.clientX - press.clientX) / zoom);
      const height = Math.round(start.height + (event.clientY - press.clientY) / zoom);
      size = { width: Math.max(NARROWEST, width) };
      // With "x" the height stays out of `size`, so spreading it in `end` keeps the stored height.
      if (axis === "xy") size.height = Math.max(LOWEST, height);
      show();
    },
    end() {
      const wanted = size;
      if (wanted) {
        canvas.objects.recordSectionStep((list) =>
          list.map((object) =>
            object.id === id
              ? { ...object, ...wanted, ...(isFlowBlock(object) ? { flow: true, pinnedWidth: true } : {}) }
              : object,
          ),
        );
      }
      // Cleared only after the step is recorded, so the preview holds until the new size is
      // stored.
      stop();
    },
    drop: stop,
  };
}
