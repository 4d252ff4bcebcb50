import { completionStatus } from "@codemirror/autocomplete";
import { searchPanelOpen } from "@codemirror/search";
import type { Extension } from "@codemirror/state";
import { EditorView, placeholder, tooltips, type Command, type KeyBinding } from "@codemirror/view";
import { useMemo } from "react";
import { baseEditorExtensions, codeEditorExtensions, useCodeLanguage } from "../../shared/editor";
import type { CellCommand, Notebook } from "./notebook";

/** Of many editors in a column, only the one that is typed in shows its line. Wins over the usual look. */
const quietLines = EditorView.theme({
  "&:not(.cm-focused) .cm-activeLine, &:not(.cm-focused) .cm-activeLineGutter": {
    backgroundColor: "transparent",
    color: "inherit",
  },
  ".cm-content": { padding: "6px 0" },
});

/** Leaves the text for its cell, unless there is something to close or to give up first. */
function leaveEditor({ dom, state }: EditorView): boolean {
  if (completionStatus(state) === "active" || searchPanelOpen(state) || state.selection.ranges.length > 1) {
    return false;
  }
  dom.closest<HTMLElement>("[data-cell]")?.focus({ preventScroll: true });
  return true;
}

export interface CellSetup {
  code: Extension;
  text: Extension;
}

/**
 * How the editors of a notebook's cells are set up: once for all of them. A key finds its cell through
 * the frame around the editor.
 */
export function useCellSetup(notebook: Notebook): CellSetup {
  const python = useCodeLanguage("python");
  const markdown = useCodeLanguage("markdown");
  return useMemo(() => {
    const run =
      (command: CellCommand): Command =>
      (view) => {
        const key = view.dom.closest<HTMLElement>("[data-cell]")?.dataset.cell;
        if (key) notebook.runFrom(key, command);
        return true;
      };
    const keys: KeyBinding[] = [
      { key: "Shift-Enter", run: run("next"), preventDefault: true },
      { key: "Mod-Enter", run: run("stay"), preventDefault: true },
      { key: "Alt-Enter", run: run("insert"), preventDefault: true },
      { key: "Escape", run: leaveEditor },
    ];
    // Cells are low: what opens at the cursor needs room beyond them.
    const openLists = tooltips({ parent: document.body });
    return {
      code: [
        baseEditorExtensions({ tabSize: 4, extraKeys: keys }),
        quietLines,
        codeEditorExtensions,
        openLists,
        python,
      ],
      text: [
        baseEditorExtensions({ tabSize: 4, lineWrapping: true, extraKeys: keys }),
        quietLines,
        codeEditorExtensions,
        openLists,
        markdown,
        placeholder("Markdown — Shift+Enter to render"),
      ],
    };
  }, [notebook, python, markdown]);
}
