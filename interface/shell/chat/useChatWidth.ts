/*
 * Turns a drag on the side chat's edge into a new width. startDrag only raises a flag; the effect
 * that follows listens on the window, and mouse moves are drawn straight into the frame's style.
 * Dropping the flag, or unmounting, runs the cleanup, which hands the last width to sideChat.
 */
import { useCallback, useEffect, useState, type RefObject } from "react";
import { keptWidth, sideChat } from "./useSideChat";

/**
 * Lets the user drag the side chat's edge. Meanwhile only the frame itself changes, once a picture; the
 * state that the rest of the window sees follows at the end.
 */
export function useChatWidth(frame: RefObject<HTMLElement | null>): {
  isDragging: boolean;
  startDrag(): void;
} {
  const [isDragging, setIsDragging] = useState(false);
  const startDrag = useCallback(() => setIsDragging(true), []);

  useEffect(() => {
    if (!isDragging) return;
    let width: number | null = null;
    let picture = 0;
    const draw = (): void => {
      picture = 0;
      if (frame.current && width !== null) frame.current.style.width = `${width}px`;
    };
    const end = (): void => setIsDragging(false);
    const move = (event: MouseEvent): void => {
      // No button is held, so the release went unseen and the drag ends here.
      if (event.buttons === 0) return end();
      width = keptWidth(window.innerWidth - event.clientX);
      // A pending frame's id is never 0, so further moves only replace the width it will draw.
      picture ||= requestAnimationFrame(draw);
    };
    const ends = ["pointerup", "pointercancel", "blur"];
    const { style } = document.body;
    style.cursor = "col-resize";
    style.userSelect = "none";
    window.addEventListener("mousemove", move);
    for (const name of ends) window.addEventListener(name, end);
    return () => {
      window.removeEventListener("mousemove", move);
      for (const name of ends) window.removeEventListener(name, end);
      style.cursor = style.userSelect = "";
      cancelAnimationFrame(picture);
      // The cancelled frame may have held the last width, so it is drawn now.
      draw();
      // Still null after a press without a move, and then nothing is saved.
      if (width !== null) sideChat.resize(width);
    };
  }, [frame, isDragging]);

  return { isDragging, startDrag };
}
