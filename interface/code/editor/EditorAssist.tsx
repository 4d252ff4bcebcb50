import { AiAssistPopover } from "../../shared/editor";
import { selectedText, useEditorValue, type LiveEditor } from "./useLiveEditor";

interface EditorAssistProps {
  editor: LiveEditor;
  open: boolean;
  onClose(): void;
  language: string;
  fileName: string;
  filePath?: string;
  projectDir?: string;
  onRequestEdit(instruction: string): Promise<{ error?: string }>;
}

/** The AI assist popover for what is selected in the editor. */
export function EditorAssist({ editor, ...rest }: EditorAssistProps) {
  const selection = useEditorValue(editor, (state) => (rest.open ? selectedText(state) : ""), "");
  return (
    <AiAssistPopover
      {...rest}
      pane="code"
      selection={selection}
      readCode={() => editor.view?.state.doc.toString() ?? ""}
      onInsert={(text) => {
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
