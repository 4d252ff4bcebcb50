import { isolateHistory } from "@codemirror/commands";
import type { ChangeSpec } from "@codemirror/state";
import { EditorView } from "@codemirror/view";

/** Puts the cursor on a line (from 1, kept inside the text) in the middle of the editor. */
export function revealLine(view: EditorView, line: number): void {
  const { doc } = view.state;
  const { from } = doc.line(Math.min(Math.max(1, Math.floor(line)), doc.lines));
  view.dispatch({ selection: { anchor: from }, effects: EditorView.scrollIntoView(from, { y: "center" }) });
  view.focus();
}

/** Changes the text on the user's behalf: one step of the history, whatever was typed before and after. */
export function applyEdit(view: EditorView, changes: ChangeSpec, userEvent: string): void {
  view.dispatch({ changes, userEvent, annotations: isolateHistory.of("full"), scrollIntoView: true });
}
