import { useEffect } from "react";
import { revealLine } from "../../shared/editor";
import { onRevealLine, takePendingReveal } from "../../shared/reveal/revealLine";
import { useEditorValue, type LiveEditor } from "./useLiveEditor";

/** Shows the lines that others ask for, also when they asked before the editor was there. */
export function useReveal(editor: LiveEditor, filePath: string | undefined): void {
  const isThere = useEditorValue(editor, () => true, false);
  useEffect(() => {
    if (!isThere || !filePath) return;
    const show = (line: number): void => {
      requestAnimationFrame(() => editor.view && revealLine(editor.view, line));
    };
    const pending = takePendingReveal(filePath);
    if (pending) show(pending.line);
    return onRevealLine(filePath, show);
  }, [editor, filePath, isThere]);
}
