import { markdown } from "@codemirror/lang-markdown";
import { basicSetup, EditorView } from "codemirror";
import { useEffect, useRef } from "react";

const look = EditorView.theme({
  "&": { flex: "1", fontSize: "14px" },
  "&.cm-focused": { outline: "none" },
  ".cm-scroller": {
    fontFamily: 'ui-monospace, "JetBrains Mono", SFMono-Regular, Menlo, Monaco, Consolas, monospace',
    lineHeight: "1.6",
  },
  ".cm-content": { paddingBottom: "6rem" },
  ".cm-gutters": { backgroundColor: "transparent", border: "none", color: "var(--color-faint)" },
});

/** The source of a Markdown text that its caller owns. Takes the focus when it appears. */
export function MarkdownEditorPane({ value, onChange }: { value: string; onChange(text: string): void }) {
  const place = useRef<HTMLDivElement>(null);
  const view = useRef<EditorView>(null);
  const latest = useRef({ value, onChange });
  useEffect(() => {
    latest.current = { value, onChange };
  });

  useEffect(() => {
    if (!place.current) return;
    const editor = new EditorView({
      parent: place.current,
      doc: latest.current.value,
      extensions: [
        basicSetup,
        markdown(),
        look,
        EditorView.lineWrapping,
        EditorView.contentAttributes.of({ "aria-label": "Markdown source", spellcheck: "true" }),
        EditorView.updateListener.of((update) => {
          if (update.docChanged) latest.current.onChange(update.state.doc.toString());
        }),
      ],
    });
    view.current = editor;
    editor.focus();
    return () => editor.destroy();
  }, []);

  useEffect(() => {
    const editor = view.current;
    if (!editor || editor.state.doc.toString() === value) return;
    editor.dispatch({ changes: { from: 0, to: editor.state.doc.length, insert: value } });
  }, [value]);

  return <div ref={place} className="flex min-h-0 flex-1 flex-col" />;
}

export default MarkdownEditorPane;
