import { cellAtPageY } from "../model/cells";
import { startSelectionDrag } from "./draggingSelection";
import { startErasing } from "./erasing";
import type { Gesture, Surface } from "./gesture";
import { isInSelection, startLasso } from "./lassoing";
import { startPanning } from "./panning";
import { startBlockMove, startBlockResize } from "./shapingBlock";
import { startWriting } from "./writing";

/** What keeps a press to itself, inside a block and beside the sections. */
const CONTROLS = "input,textarea,select,button,a,[contenteditable='true'],[data-no-drag]";

/** Controls as large as their block, which may be written over as any block. */
const WRITABLE = "[data-writable]";

/**
 * Decides what a press on the page does and leads its pointer from there. One pointer at a time has a
 * gesture; only a pen takes over, from a finger that moves the page.
 */
export function installPointers(scroller: HTMLElement, surface: Surface): { drop(): void; remove(): void } {
  const { canvas } = surface;
  let gesture: Gesture | null = null;
  let glide: { stop(): void } | null = null;
  let isPanning = false;
  let pressedSection: string | null = null;

  const begin = (event: PointerEvent, started: Gesture | null, capture: boolean): void => {
    gesture = started;
    canvas.pointer.id = event.pointerId;
    if (!capture) return;
    try {
      scroller.setPointerCapture(event.pointerId);
    } catch {
      // The pointer is gone already; its release still arrives.
    }
  };

  const finish = (): void => {
    canvas.pointer.id = null;
    gesture = null;
    isPanning = false;
  };

  const startPan = (event: PointerEvent): void => {
    const pan = startPanning(scroller, event);
    glide = pan;
    isPanning = true;
    // Browsers lead a finger's events by themselves; a tap still has to reach the button below it.
    begin(event, pan, false);
  };

  const pressBlock = (event: PointerEvent, id: string, target: Element): boolean => {
    const { tool } = canvas.store.getState();
    const isLocked = canvas.objects.byId.get(id)?.isLocked === true;
    if (target.closest("[data-move-handle]")) {
      canvas.select([id]);
      if (!isLocked) begin(event, startBlockMove(surface, event, id), true);
      return true;
    }
    if (tool === "eraser") {
      canvas.remove([id]);
      return true;
    }
    if (tool !== "select") return target.closest(CONTROLS)?.matches(WRITABLE) === false;
    canvas.select([id]);
    const axis = target.closest<HTMLElement>("[data-resize]")?.dataset.resize;
    if (isLocked) return true;
    if (axis) begin(event, startBlockResize(surface, event, id, axis), true);
    else if (!target.closest(CONTROLS)) begin(event, startBlockMove(surface, event, id), true);
    return true;
  };

  const onDown = (event: PointerEvent): void => {
    const target = event.target instanceof Element ? event.target : scroller;
    // A pointer that presses again was lifted where the page did not hear of it.
    if (event.pointerId === canvas.pointer.id) onUp(event);
    // Sections have their own buttons and are dragged by their headers; a finger may still move the page.
    if (
      target.closest("[data-page-control]") &&
      (event.pointerType !== "touch" || target.closest(CONTROLS))
    ) {
      return;
    }
    if (canvas.pointer.id !== null) {
      if (!(isPanning && event.pointerType === "pen")) return;
      finish();
    }
    glide?.stop();
    const { tool, fingerDraws, layout } = canvas.store.getState();
    const isFinger = event.pointerType === "touch" && !fingerDraws;
    if (tool !== "select" && isFinger) return startPan(event);
    if (event.pointerType === "mouse" && event.button !== 0) return;

    const point = canvas.viewport.pagePoint(event);
    if (!point) return;
    pressedSection = cellAtPageY(layout, point.y)?.id ?? null;
    if (!target.closest(CONTROLS)) {
      scroller.focus({ preventScroll: true });
      // A page whose text cannot be selected does not end a selection by itself, and copying would mean that.
      document.getSelection()?.removeAllRanges();
    }
    const block = target.closest<HTMLElement>("[data-canvas-object]")?.dataset.canvasObject;
    if (block && pressBlock(event, block, target)) return;

    if (tool === "lasso") {
      const drag = isInSelection(canvas, point) ? startSelectionDrag(surface, event) : null;
      return begin(event, drag ?? startLasso(surface, event), true);
    }
    canvas.select([]);
    if (canvas.store.getState().lasso.length > 0) canvas.store.setState({ lasso: [] });
    if (tool === "pen") {
      canvas.sections.openAt(point.y);
      begin(event, startWriting(surface, event), true);
    } else if (tool === "eraser") begin(event, startErasing(surface, event), true);
    else begin(event, null, false);
  };

  const onMove = (event: PointerEvent): void => {
    if (event.pointerId === canvas.pointer.id) gesture?.move(event);
  };

  const onUp = (event: PointerEvent): void => {
    if (event.pointerId !== canvas.pointer.id) return;
    const ended = gesture;
    finish();
    ended?.end();
    // Its room opens once the hand is off the page, so that nothing moves under the pen.
    if (pressedSection) canvas.sections.activate(pressedSection);
    pressedSection = null;
  };

  const drop = (): void => {
    glide?.stop();
    const dropped = gesture;
    finish();
    dropped?.drop?.();
  };

  scroller.addEventListener("pointerdown", onDown);
  scroller.addEventListener("pointermove", onMove);
  scroller.addEventListener("pointerup", onUp);
  scroller.addEventListener("pointercancel", onUp);
  return {
    drop,
    remove() {
      drop();
      scroller.removeEventListener("pointerdown", onDown);
      scroller.removeEventListener("pointermove", onMove);
      scroller.removeEventListener("pointerup", onUp);
      scroller.removeEventListener("pointercancel", onUp);
    },
  };
}
