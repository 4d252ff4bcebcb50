import { useEffect } from "react";

const EDITABLE = "input, textarea, select, [contenteditable=true], dialog";
const TEXTS = "[role=document], article";

/** Ctrl+A selects the text that has the focus or was last pressed on, as in a reader of its own, not the whole window. */
export function useSelectAll(): void {
  useEffect(() => {
    let text: Element | null = null;
    function onPointerDown({ target }: PointerEvent): void {
      text = target instanceof Element ? target.closest(TEXTS) : null;
    }
    function onKeyDown(event: KeyboardEvent): void {
      const isAll = (event.ctrlKey || event.metaKey) && !event.altKey && event.key.toLowerCase() === "a";
      if (!isAll || event.defaultPrevented) return;
      const focused = event.target instanceof Element ? event.target : document.body;
      if (focused.closest(EDITABLE)) return;
      event.preventDefault();
      const wanted = focused.closest(TEXTS) ?? text;
      if (wanted?.checkVisibility()) getSelection()?.selectAllChildren(wanted);
    }
    window.addEventListener("pointerdown", onPointerDown, true);
    window.addEventListener("keydown", onKeyDown);
    return () => {
      window.removeEventListener("pointerdown", onPointerDown, true);
      window.removeEventListener("keydown", onKeyDown);
    };
  }, []);
}
