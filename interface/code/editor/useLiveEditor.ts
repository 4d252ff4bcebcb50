import type { EditorState } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { useState } from "react";
import { useStore } from "zustand";
import { createStore } from "zustand/vanilla";

const TOLD_AFTER = 80;

/** What the editor's keys do. */
export interface EditorCommands {
  save(): void;
  format(): void;
  run(): void;
  runCell(): void;
  runSelectedLines(): void;
}

/**
 * A pane's editor for the views around it. They learn of changes a moment later, and each looks only at
 * what it shows, so that a key waits for none of them.
 */
export class LiveEditor {
  view: EditorView | null = null;
  commands: EditorCommands | null = null;
  readonly store = createStore<{ state: EditorState | null }>(() => ({ state: null }));
  private timer: ReturnType<typeof setTimeout> | null = null;

  /** Belongs to the editor's extensions. */
  readonly listener = EditorView.updateListener.of(({ docChanged, selectionSet }) => {
    if (docChanged || selectionSet) this.timer ??= setTimeout(() => this.publish(), TOLD_AFTER);
  });

  readonly attach = (view: EditorView | null): void => {
    this.view = view;
    this.publish();
  };

  setCommands(commands: EditorCommands): void {
    this.commands = commands;
  }

  private publish(): void {
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    this.store.setState({ state: this.view?.state ?? null });
  }
}

export function useLiveEditor(): LiveEditor {
  const [editor] = useState(() => new LiveEditor());
  return editor;
}

/** What a view shows of the editor. Answer plain values: the view is drawn again when they change. */
export function useEditorValue<Value>(
  editor: LiveEditor,
  read: (state: EditorState) => Value,
  otherwise: Value,
): Value {
  return useStore(editor.store, ({ state }) => (state ? read(state) : otherwise));
}

export function selectedText({ doc, selection: { main } }: EditorState): string {
  return doc.sliceString(main.from, main.to);
}
