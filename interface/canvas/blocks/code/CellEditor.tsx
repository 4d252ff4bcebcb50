import {
  autocompletion,
  closeBrackets,
  closeBracketsKeymap,
  completionKeymap,
} from "@codemirror/autocomplete";
import { defaultKeymap, history, historyKeymap, indentWithTab } from "@codemirror/commands";
import { python } from "@codemirror/lang-python";
import { bracketMatching, indentOnInput, syntaxHighlighting } from "@codemirror/language";
import { EditorState } from "@codemirror/state";
import { EditorView, highlightActiveLine, keymap, lineNumbers } from "@codemirror/view";
import { useEffect, useRef } from "react";
import { LOOKS } from "./pythonColours";

const THEME = EditorView.theme(
  {
    "&": { backgroundColor: "#0d1117", color: "#abb2bf", fontSize: "12px", borderRadius: "6px" },
    "&.cm-focused": { outline: "2px solid var(--color-emerald-600)" },
    ".cm-scroller": { fontFamily: "var(--font-mono)", lineHeight: "20px", minHeight: "80px" },
    ".cm-gutters": { backgroundColor: "#0d1117", color: "#ffffff59", border: "none" },
    ".cm-activeLine": { backgroundColor: "#ffffff0d" },
    ".cm-cursor": { borderLeftColor: "#ffffff" },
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
  const place = useRef<HTMLDivElement>(null);
  const view = useRef<EditorView>(null);
  const latest = useRef({ onChange, onRun });
  useEffect(() => {
    latest.current = { onChange, onRun };
  });

  const start = useRef({ code, autoFocus });
  useEffect(() => {
    const parent = place.current;
    if (!parent) return;
    const run = (): boolean => {
      latest.current.onRun();
      return true;
    };
    const editor = new EditorView({
      parent,
      state: EditorState.create({
        doc: start.current.code,
        extensions: [
          keymap.of([
            { key: "Shift-Enter", run },
            { key: "Mod-Enter", run },
          ]),
          lineNumbers(),
          history(),
          highlightActiveLine(),
          bracketMatching(),
          closeBrackets(),
          indentOnInput(),
          autocompletion(),
          python(),
          syntaxHighlighting(LOOKS),
          keymap.of([
            ...closeBracketsKeymap,
            ...defaultKeymap,
            ...historyKeymap,
            ...completionKeymap,
            indentWithTab,
          ]),
          EditorView.contentAttributes.of({ "aria-label": "Code" }),
          EditorView.updateListener.of((update) => {
            if (update.docChanged) latest.current.onChange(update.state.doc.toString());
          }),
          THEME,
        ],
      }),
    });
    view.current = editor;
    if (start.current.autoFocus) editor.focus();
    return () => editor.destroy();
  }, []);

  // Undo on the page changes the text from outside.
  useEffect(() => {
    const editor = view.current;
    if (editor && editor.state.doc.toString() !== code) {
      editor.dispatch({ changes: { from: 0, to: editor.state.doc.length, insert: code } });
    }
  }, [code]);

  return <div ref={place} data-no-drag />;
}
