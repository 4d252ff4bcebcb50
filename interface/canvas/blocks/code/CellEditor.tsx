/*
 * Wraps the shared code editor for Python cells, with dark colours and keys that run the cell. The
 * extensions are built once per mounted editor, and a ref carries the current run callback to
 * them. A cell that still holds a sample opens with its text selected.
 */
import { python } from "@codemirror/lang-python";
import { syntaxHighlighting } from "@codemirror/language";
import { EditorView } from "@codemirror/view";
import { useEffect, useRef, useState } from "react";
import { baseEditorExtensions, CodeEditor } from "../../../shared/editor";
import { isSample } from "../insert/samples";
import { LOOKS } from "./pythonColours";

const THEME = EditorView.theme(
  {
    "&": { backgroundColor: "#0d1117", color: "#abb2bf", fontSize: "12px", borderRadius: "6px" },
    "&.cm-focused": { outline: "2px solid var(--color-emerald-600)" },
    ".cm-scroller": { fontFamily: "var(--font-mono)", lineHeight: "20px", minHeight: "80px" },
    ".cm-gutters": { backgroundColor: "#0d1117", color: "#ffffff59", border: "none" },
    ".cm-activeLine, .cm-activeLineGutter": { backgroundColor: "#ffffff0d" },
    ".cm-cursor": { borderLeftColor: "#ffffff" },
    "&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground": {
      backgroundColor: "#264f78",
    },
  },
  { dark: true },
);

/** The editor of a cell's program. */
export function CellEditor({
  code,
  autoFocus,
  onChange,
  onRun,
}: {
  code: string;
  autoFocus: boolean;
  onChange(code: string): void;
  onRun(): void;
}) {
  const latest = useRef(onRun);
  // Without a dependency list this runs after every render, so the keys call the newest `onRun`
  // and not the one from the first render.
  useEffect(() => {
    latest.current = onRun;
  });
  // The initialiser runs once, which keeps the same array between renders. A new one each time
  // could make the editor reconfigure itself.
  const [extensions] = useState(() => {
    const run = (): boolean => {
      latest.current();
      // Tells CodeMirror that the key was handled, so no further binding acts on it and no line
      // break is inserted.
      return true;
    };
    // `Mod` is Cmd on macOS and Ctrl elsewhere.
    const extraKeys = ["Shift-Enter", "Mod-Enter"].map((key) => ({ key, run }));
    return [
      baseEditorExtensions({ tabSize: 4, folding: false, extraKeys }),
      python(),
      syntaxHighlighting(LOOKS),
      THEME,
    ];
  });
  // Typing takes the place of the sample that a new cell holds.
  const selectSample = (view: EditorView | null): void => {
    if (view && isSample(code)) view.dispatch({ selection: { anchor: 0, head: view.state.doc.length } });
  };
  return (
    <div data-no-drag>
      <CodeEditor
        label="Code"
        value={code}
        autoFocus={autoFocus}
        extensions={extensions}
        onChange={onChange}
        onView={selectSample}
      />
    </div>
  );
}
