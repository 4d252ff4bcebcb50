import { useCallback, useEffect, useRef } from "react";

const AUTO_HIDE_AFTER = 8000;

/**
 * Hides something a while after it appeared or the pointer left it, unless it is in use. Menus and
 * panels that were opened from it count as part of it.
 */
export function useAutoHide(onHide: () => void): {
  onPointerEnter(): void;
  onPointerLeave(): void;
  onFocus(): void;
  onBlur(): void;
} {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const use = useRef({ pointer: false, focus: false });
  const hide = useRef(onHide);
  useEffect(() => {
    hide.current = onHide;
  });

  const start = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = setTimeout(function check() {
      // What is beside it moves, which must not happen under a pen.
      const isPressed = document.querySelector(":active") !== null;
      if (use.current.pointer || use.current.focus || isPressed)
        timer.current = setTimeout(check, AUTO_HIDE_AFTER);
      else hide.current();
    }, AUTO_HIDE_AFTER);
  }, []);
  useEffect(() => {
    start();
    return () => clearTimeout(timer.current);
  }, [start]);

  return {
    onPointerEnter() {
      use.current.pointer = true;
      clearTimeout(timer.current);
    },
    onPointerLeave() {
      use.current.pointer = false;
      start();
    },
    onFocus() {
      use.current.focus = true;
    },
    onBlur() {
      use.current.focus = false;
    },
  };
}
