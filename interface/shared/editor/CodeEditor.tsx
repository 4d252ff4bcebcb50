import { isolateHistory } from "@codemirror/commands";
import { Compartment, EditorState, type Extension, type Text } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { useEffect, useRef } from "react";
import { classNames } from "../controls";
import { contentOf, documentOf, formOf, type TextForm } from "./textForm";

export interface CodeEditorProps {
  /**
   * The text as its file has it, with its own line ends. Another value takes the place of the whole text;
   * an owner that listens by itself keeps it as it was and calls `replaceText`.
   */
  value: string;
  /**
   * Gets the whole text after each change, with the line ends that `value` came with. For long files, leave
   * it out and listen with `EditorView.updateListener`, which costs nothing per character.
   */
  onChange?(value: string): void;
  /** Keep the same list while nothing in it changes: a new one sets the editor up again. */
  extensions: Extension;
  readOnly?: boolean;
  /** The accessible name. */
  label: string;
  autoFocus?: boolean;
  /** Called with the editor when it is there, and with null when it goes. */
  onView?(view: EditorView | null): void;
  className?: string;
}

/** A source editor. It fills its place, or grows with its text where the place has no height. */
export function CodeEditor(props: CodeEditorProps) {
  const { value, extensions, readOnly = false, label, className } = props;
  const place = useRef<HTMLDivElement>(null);
  const editor = useRef<Editor>(null);
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  useEffect(() => {
    if (!place.current) return;
    const made = new Editor(place.current, latest);
    editor.current = made;
    latest.current.onView?.(made.view);
    if (latest.current.autoFocus) made.view.focus();
    return () => {
      latest.current.onView?.(null);
      made.view.destroy();
    };
  }, []);

  useEffect(() => editor.current?.show(value), [value]);
  useEffect(() => editor.current?.setUp(extensions, readOnly, label), [extensions, readOnly, label]);

  return <div ref={place} className={classNames("min-h-0 min-w-0", className)} />;
}

class Editor {
  readonly view: EditorView;
  private readonly setting = new Compartment();
  private settings: unknown[];
  private value: string;
  private form: TextForm;

  constructor(parent: HTMLElement, latest: { current: CodeEditorProps }) {
    const { value, extensions, readOnly = false, label } = latest.current;
    this.value = value;
    this.form = formOf(value);
    this.settings = [extensions, readOnly, label];
    this.view = new EditorView({
      parent,
      state: EditorState.create({
        doc: documentOf(value),
        extensions: [
          this.setting.of(settingOf(extensions, readOnly, label)),
          EditorView.updateListener.of(({ docChanged, state }) => {
            const { onChange } = latest.current;
            if (!docChanged || !onChange) return;
            const value = contentOf(state.doc, this.form);
            if (value === this.value) return;
            this.value = value;
            onChange(value);
          }),
        ],
      }),
    });
  }

  /** Takes over a text from outside, such as a file that another program has changed. */
  show(value: string): void {
    if (value === this.value) return;
    this.value = value;
    this.form = formOf(value);
    replaceText(this.view, value);
  }

  setUp(...settings: [Extension, boolean, string]): void {
    if (settings.every((setting, index) => setting === this.settings[index])) return;
    this.settings = settings;
    this.view.dispatch({ effects: this.setting.reconfigure(settingOf(...settings)) });
  }
}

function settingOf(extensions: Extension, readOnly: boolean, label: string): Extension {
  return [
    extensions,
    EditorState.readOnly.of(readOnly),
    EditorView.contentAttributes.of({ "aria-label": label }),
  ];
}

/** Puts another text into an editor, as a step of its own to undo. The cursor and the view stay where they are. */
export function replaceText(view: EditorView, content: string): void {
  const change = differenceOf(view.state.doc, documentOf(content));
  if (change) view.dispatch({ changes: change, annotations: isolateHistory.of("full") });
}

/** The one stretch in which two texts differ. */
function differenceOf(old: Text, next: Text): { from: number; to: number; insert: Text } | null {
  if (old.eq(next)) return null;
  const [a, b] = [old.toString(), next.toString()];
  const most = Math.min(a.length, b.length);
  let start = 0;
  while (start < most && a[start] === b[start]) start += 1;
  let end = 0;
  while (end < most - start && a[a.length - 1 - end] === b[b.length - 1 - end]) end += 1;
  return { from: start, to: a.length - end, insert: next.slice(start, b.length - end) };
}
