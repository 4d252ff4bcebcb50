import {
  AlignJustify,
  Check,
  MessageSquareQuote,
  Play,
  RotateCcw,
  Save,
  Sparkles,
  Square,
  SquareTerminal,
  TextCursorInput,
  WandSparkles,
  WrapText,
} from "lucide-react";
import { useStore } from "zustand";
import { copyText, pasteKeyLabel } from "../../shared/clipboard/clipboard";
import {
  CopyButton,
  FileSwitcher,
  PrimaryButton,
  StatusChip,
  ToolbarButton,
  type LanguageRecord,
} from "../../shared/editor";
import type { CodeFile } from "./file/CodeFile";
import type { useFileSwitcher } from "./file/useFileSwitcher";
import type { useRuns } from "./runs/useRuns";
import { useHasCells } from "./useHasCells";
import { useEditorValue, type LiveEditor } from "./useLiveEditor";

interface EditorToolbarProps {
  editor: LiveEditor;
  file: CodeFile;
  filePath?: string;
  name: string;
  extension: string;
  language: LanguageRecord;
  switcher: ReturnType<typeof useFileSwitcher>;
  runs: ReturnType<typeof useRuns>;
  isWrapped: boolean;
  isAssistOpen: boolean;
  isTerminalOpen: boolean;
  isFormatting: boolean;
  onWrap(): void;
  onAssist(): void;
  onTerminal(): void;
  onToChat(): void;
  onFormat(): void;
  onRun(): void;
}

/** What can be done with the file, above its text. */
export function EditorToolbar(props: EditorToolbarProps) {
  const { editor, filePath, name, extension, language, switcher, isWrapped, isAssistOpen } = props;
  const hasSelection = useEditorValue(editor, (state) => !state.selection.main.empty, false);
  return (
    <div role="toolbar" aria-label="File" className="@container border-b border-hairline">
      <div className="flex items-center gap-1 p-1.5 @max-2xl:flex-wrap @max-2xl:justify-end">
        <FileSwitcher
          files={switcher.files}
          currentPath={filePath}
          label={name}
          extLabel={extension}
          open={switcher.isOpen}
          onOpenChange={switcher.setIsOpen}
          onSelect={(chosen) => switcher.open(chosen.path, chosen.name)}
          onCreate={() => void switcher.create()}
          onBrowse={() => void switcher.browse()}
          onClosed={() => editor.view?.focus()}
          emptyHint="No code files found in this project."
        />
        <SaveChips {...props} />
        <span className="flex-1" />
        {hasSelection && (
          <ToolbarButton
            icon={MessageSquareQuote}
            label="To chat"
            title="Send the selected lines to the chat, with their path and line numbers — nothing is sent until you press Send there"
            onClick={props.onToChat}
          />
        )}
        <CopyButton
          title={`Copy the whole file, unsaved edits included. Then ${pasteKeyLabel} in Claude, ChatGPT or the chat`}
          onCopy={() => copyText(editor.view?.state.doc.toString() ?? "")}
        />
        <ToolbarButton
          icon={WrapText}
          title={isWrapped ? "Soft wrap is on" : "Soft wrap is off"}
          active={isWrapped}
          onClick={props.onWrap}
        />
        <ToolbarButton
          icon={SquareTerminal}
          title="Terminal  (Ctrl+`)"
          active={props.isTerminalOpen}
          onClick={props.onTerminal}
        />
        <ToolbarButton
          icon={Sparkles}
          label="AI"
          title="AI assist — runs on the editing model from Settings → Notebook → LaTeX"
          active={isAssistOpen}
          onClick={props.onAssist}
        />
        {filePath && <SaveButton {...props} />}
        {language.run === "python" && <PythonButtons {...props} />}
        <RunButton {...props} />
      </div>
    </div>
  );
}

function useIsDirty({ editor, file }: Pick<EditorToolbarProps, "editor" | "file">): boolean {
  const saved = useStore(file.store, (state) => state.saved);
  return useEditorValue(editor, (state) => !state.doc.eq(saved), false);
}

function SaveChips({ editor, file }: EditorToolbarProps) {
  const error = useStore(file.store, (state) => state.error);
  const isDirty = useIsDirty({ editor, file });
  return (
    <>
      {isDirty && (
        <StatusChip tone="info" title="Unsaved changes">
          Unsaved
        </StatusChip>
      )}
      {error && (
        <StatusChip tone="error" title={error}>
          {error}
        </StatusChip>
      )}
    </>
  );
}

function SaveButton({ file }: EditorToolbarProps) {
  const saving = useStore(file.store, (state) => state.saving);
  const isSaved = saving === "saved";
  return (
    <ToolbarButton
      icon={isSaved ? Check : Save}
      label={isSaved ? "Saved" : "Save"}
      title="Save  (Ctrl+S)"
      busy={saving === "saving"}
      onClick={() => void file.save()}
    />
  );
}

function PythonButtons({ editor, language, runs, isFormatting, onFormat }: EditorToolbarProps) {
  const hasCells = useHasCells(editor, language.cells);
  return (
    <>
      <ToolbarButton
        icon={WandSparkles}
        label="Format"
        title="Format with ruff  (Shift+Alt+F) — one undoable edit; nothing is saved"
        busy={isFormatting}
        onClick={onFormat}
      />
      <ToolbarButton
        icon={RotateCcw}
        title="Restart session — the next run starts with no variables"
        disabled={runs.isRunning}
        onClick={runs.restartSession}
      />
      <ToolbarButton
        icon={TextCursorInput}
        title="Run the selection, or the current line  (Ctrl+Shift+Enter)"
        disabled={runs.isRunning}
        onClick={runs.runSelectedLines}
      />
      {hasCells && (
        <ToolbarButton
          icon={AlignJustify}
          label="Cell"
          title="Run the # %% cell at the cursor, keeping earlier variables  (Shift+Enter)"
          disabled={runs.isRunning}
          onClick={runs.runCell}
        />
      )}
    </>
  );
}

function RunButton({ language, runs, onRun }: EditorToolbarProps) {
  if (runs.isRunning) {
    return <PrimaryButton icon={Square} label="Stop" title="Stop the run" onClick={runs.stop} />;
  }
  return <PrimaryButton icon={Play} label="Run" title={runTitle(language)} onClick={onRun} />;
}

function runTitle({ run, label }: LanguageRecord): string {
  if (run === "python") return "Run the whole file in a fresh session  (Ctrl+Enter)";
  return run ? `Run in the terminal: ${label}  (Ctrl+Enter)` : `No runner for ${label} — opens the terminal`;
}
