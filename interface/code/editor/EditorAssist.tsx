/*
 * Connects the AI assist popover to the live editor: the selection and the file's details go in,
 * and inserted text comes back in place of the selection. The full text is passed as a function,
 * so it is not built on each render.
 */
import { AiAssistPopover } from "../../shared/editor";
import type { CodePane } from "./useCodePane";
import { selectedText, useEditorValue } from "./useLiveEditor";

/** The AI assist popover for what is selected in the editor. */
export function EditorAssist({ pane }: { pane: CodePane }) {
  const { editor, isAssistOpen } = pane;
  // While the popover is closed this stays "", so selecting text does not copy it for nobody.
  const selection = useEditorValue(editor, (state) => (isAssistOpen ? selectedText(state) : ""), "");
  return (
    <AiAssistPopover
      open={isAssistOpen}
      onClose={pane.toggleAssist}
      language={pane.extension}
      fileName={pane.name}
      filePath={pane.filePath}
      projectDir={pane.projectDir}
      onRequestEdit={pane.proposals.requestEdit}
      pane="code"
      selection={selection}
      readCode={() => editor.view?.state.doc.toString() ?? ""}
      onInsert={(text) => {
        // The view is read at the moment of inserting; without one nothing happens. With only a
        // cursor, the text goes in there.
        const { view } = editor;
        view?.dispatch(view.state.replaceSelection(text), { userEvent: "input.ai", scrollIntoView: true });
        view?.focus();
      }}
      placeholder={
        selection
          ? "e.g. vectorise this loop with NumPy, and keep the variable names"
          : "e.g. load results.csv, fit a power law, and plot it on log axes"
      }
    />
  );
}
