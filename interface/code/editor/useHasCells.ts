/*
 * Follows the editor's store and searches the whole text for cells once the document has been
 * still for 300 ms. Each new document restarts the wait, and leaving ends both the subscription
 * and the timer.
 */
import type { Text } from "@codemirror/state";
import { useEffect, useState } from "react";
import { hasCells, type CellStyle } from "../../shared/editor";
import type { LiveEditor } from "./useLiveEditor";

const LOOK_AFTER = 300;

/** Whether the text has code cells, looked up in a pause of typing. */
export function useHasCells(editor: LiveEditor, style: CellStyle | undefined): boolean {
  const [found, setFound] = useState(false);
  useEffect(() => {
    let seen: Text | null = null;
    let timer: ReturnType<typeof setTimeout>;
    const follow = (): void => {
      const doc = editor.store.getState().state?.doc ?? null;
      // The store also reports moves of the selection. Those keep the same Text object, so
      // comparing identity skips them.
      if (doc === seen) return;
      seen = doc;
      clearTimeout(timer);
      timer = setTimeout(() => setFound(doc !== null && hasCells(doc.toString(), style)), LOOK_AFTER);
    };
    follow();
    const stop = editor.store.subscribe(follow);
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [editor, style]);
  return found;
}
