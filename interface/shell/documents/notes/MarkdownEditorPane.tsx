import { markdown } from "@codemirror/lang-markdown";
import { EditorView } from "@codemirror/view";
import { baseEditorExtensions, CodeEditor, codeEditorExtensions } from "../../../shared/editor";

const SETTING = [
  EditorView.theme({
    // Down to the end of the page: a press below the last line goes on writing there.
    "&, .cm-scroller": { flexGrow: "1" },
    ".cm-content, .cm-gutters": { alignSelf: "stretch", height: "auto" },
    "&": { fontSize: "14px" },
    ".cm-scroller, .cm-content": {
      fontFamily: 'ui-monospace, "JetBrains Mono", SFMono-Regular, Menlo, Monaco, Consolas, monospace',
    },
  }),
  baseEditorExtensions({ lineWrapping: true, activateOnTyping: false }),
  markdown(),
  codeEditorExtensions,
  EditorView.contentAttributes.of({ spellcheck: "true" }),
];

/** The source of a Markdown text that its caller owns. Takes the focus when it appears. */
export function MarkdownEditorPane({ value, onChange }: { value: string; onChange(text: string): void }) {
  return (
    <CodeEditor
      label="Markdown source"
      value={value}
      onChange={onChange}
      extensions={SETTING}
      autoFocus
      className="flex flex-1 flex-col"
    />
  );
}

export default MarkdownEditorPane;
