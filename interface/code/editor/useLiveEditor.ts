import type { EditorState } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { useState } from "react";
import { useStore } from "zustand";
import { createStore } from "zustand/vanilla";

/** What the editor's keys do. */
export interface EditorCommands {
  save(): void;
  format(): void;
  run(): void;
  runCell(): void;
  runSelectedLines(): void;
}

/**
 * A pane's editor for the views around it. They learn of changes once a frame, and each looks only at what
 * it shows, so that typing goes through none of them.
 */
export class LiveEditor {
  view: EditorView | null = null;
  commands: EditorCommands | null = null;
  readonly store = createStore<{ state: EditorState | null }>(() => ({ state: null }));
  private frame = 0;

  /** Belongs to the editor's extensions. */
  readonly listener = EditorView.updateListener.of(({ docChanged, selectionSet }) => {
    if (docChanged || selectionSet) this.frame ||= requestAnimationFrame(() => this.publish());
  });

  readonly attach = (view: EditorView | null): void => {
    this.view = view;
    this.publish();
  };

  setCommands(commands: EditorCommands): void {
    this.commands = commands;
  }

  private publish(): void {
    cancelAnimationFrame(this.frame);
    this.frame = 0;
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
