/*
 * Listens for keys on the window and turns them into undo, redo, delete and deselect for one
 * canvas. Checks run in a fixed order: Escape may close an open editor, text fields and dialogs
 * keep their keys, and then only the canvas whose frame is in use goes on.
 */
import { useEffect, useRef, type RefObject } from "react";
import { useCanvas } from "../state/canvas";
import { notebookInUse } from "../state/notebookInUse";

const TEXT = "input,textarea,select,[contenteditable='true']";

/** The keys of the canvas in view. Give the answer to its frame. */
export function useShortcuts(): RefObject<HTMLDivElement | null> {
  const canvas = useCanvas();
  const frame = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const onKey = (event: KeyboardEvent): void => {
      if (event.defaultPrevented || event.altKey) return;
      const target = event.target instanceof Element ? event.target : null;
      // Must come before the check for text fields, which would otherwise stop Escape inside an
      // editor. In such a field that check then ends the handling, so the same key does not also
      // deselect.
      if (event.key === "Escape" && target && frame.current?.contains(target)) leaveEditor(target);
      if (target?.closest(`${TEXT},dialog`)) return;
      if (frame.current !== notebookInUse()) return;
      // The body counts as the page: keys land there when nothing has the focus.
      const isElsewhere = target !== null && target !== document.body && !frame.current?.contains(target);
      // Undo is meant for the page from anywhere. What deletes is not: the user may be in the explorer.
      if (isElsewhere && !(event.ctrlKey || event.metaKey)) return;
      const work = workFor(event);
      if (!work) return;
      // Reached only when there is work, so other keys keep their usual effect.
      event.preventDefault();
      work();
    };

    const leaveEditor = (field: Element): void => {
      const block = field.closest<HTMLElement>("[data-canvas-object]");
      const id = block?.dataset.canvasObject ?? "";
      if (!canvas.objects.byId.get(id)?.isEditing) return;
      block?.focus({ preventScroll: true });
      canvas.objects.toggleEditing(id, false);
    };

    const workFor = (event: KeyboardEvent): (() => void) | null => {
      const { objects, store } = canvas;
      const key = event.key.toLowerCase();
      if (event.ctrlKey || event.metaKey) {
        if (key === "z") return event.shiftKey ? objects.redo : objects.undo;
        return key === "y" ? objects.redo : null;
      }
      // Read at the key press, so the listener need not be renewed when the selection changes.
      const { selection } = store.getState();
      if (selection.length === 0) return null;
      if (key === "delete" || key === "backspace") return () => canvas.remove(selection);
      if (key === "escape") return () => canvas.deselect();
      return null;
    };

    window.addEventListener("keydown", onKey);
    return () => window.removeEventListener("keydown", onKey);
  }, [canvas]);
  return frame;
}
