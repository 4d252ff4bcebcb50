/*
 * Shifts the unlocked part of the selection with the pointer. Each move only updates `dx` and
 * `dy`; once a frame the lifted ink and the frames of the other objects are shown at that offset.
 * The release writes the offset into the objects and the lasso, then takes the temporary offset
 * away, while a drop only does the latter.
 */
import { blockBounds, objectTop } from "../model/bounds";
import { isFlowBlock } from "../model/flow";
import { moveObject, movePath } from "../model/lasso";
import { isStroke } from "../model/objects";
import { oncePerFrame, type Gesture, type Surface } from "./gesture";

/** Moves what is selected. While it is dragged only pictures move; the objects change once, at the end. */
export function startSelectionDrag({ canvas, ink }: Surface, press: PointerEvent): Gesture | null {
  const { selection, zoom } = canvas.store.getState();
  const moving = selection.flatMap((id) => {
    const object = canvas.objects.byId.get(id);
    return object && !object.isLocked ? [object] : [];
  });
  if (moving.length === 0) return null;
  const ids = new Set(moving.map((object) => object.id));
  const leftmost = moving.reduce((least, object) => Math.min(least, blockBounds(object).x), Infinity);
  const highest = moving.reduce((least, object) => Math.min(least, objectTop(object)), Infinity);
  // The limits keep the outermost edge from passing zero: with `leftmost` at 12.7, `dx` stops at
  // -12 and the edge at 0.7. An edge already below zero allows no further move that way.
  const farthestLeft = -Math.floor(Math.max(0, leftmost));
  const farthestUp = -Math.floor(Math.max(0, highest));
  const frames = moving.flatMap((object) =>
    isStroke(object) ? [] : (canvas.viewport.frameOf(object.id) ?? []),
  );
  let dx = 0;
  let dy = 0;

  const show = oncePerFrame(() => {
    ink.dragTo(dx, dy);
    for (const frame of frames) frame.style.translate = `${dx}px ${dy}px`;
  });
  const putDown = (): void => {
    // A frame still pending would set the translation again after it is cleared.
    show.cancel();
    for (const frame of frames) frame.style.translate = "";
    ink.lift(new Set());
  };

  ink.lift(ids);
  return {
    move(event) {
      dx = Math.max(farthestLeft, Math.round((event.clientX - press.clientX) / zoom));
      dy = Math.max(farthestUp, Math.round((event.clientY - press.clientY) / zoom));
      show();
    },
    end() {
      // A drag that ends where it began records no step.
      if (dx !== 0 || dy !== 0) {
        canvas.objects.recordSectionStep((list) =>
          list.map((object) => {
            if (!ids.has(object.id)) return object;
            const moved = moveObject(object, dx, dy);
            return isFlowBlock(object) ? { ...moved, flow: false } : moved;
          }),
        );
        canvas.store.setState(({ lasso }) => ({ lasso: movePath(lasso, dx, dy) }));
      }
      putDown();
    },
    drop: putDown,
  };
}
