import type { Text } from "@codemirror/state";
import { useEffect, useState } from "react";
import { hasCells, type CellStyle } from "../../shared/editor";
import { useEditorValue, type LiveEditor } from "./useLiveEditor";

const LOOK_AFTER = 300;

/** Whether the text has code cells, looked up in a pause of typing. */
export function useHasCells(editor: LiveEditor, style: CellStyle | undefined): boolean {
  const doc = useEditorValue<Text | null>(editor, (state) => state.doc, null);
  const [found, setFound] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setFound(doc !== null && hasCells(doc.toString(), style)), LOOK_AFTER);
    return () => clearTimeout(timer);
  }, [doc, style]);
  return found;
}
