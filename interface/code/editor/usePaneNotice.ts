import { useCallback, useEffect, useRef, useState } from "react";

const SHOWN_FOR = 4000;

/** One short message in a pane's status bar; a new one takes the place of the old. */
export function usePaneNotice(): [text: string, show: (text: string) => void] {
  const [text, setText] = useState("");
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const show = useCallback((next: string) => {
    clearTimeout(timer.current);
    setText(next);
    timer.current = setTimeout(() => setText(""), SHOWN_FOR);
  }, []);
  return [text, show];
}
