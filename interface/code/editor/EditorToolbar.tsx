/*
 * Draws the row of actions above the text and passes each click to the pane, which does the work.
 * What is offered follows the state: sending to the chat needs a selection, saving needs a path,
 * and the session and format buttons need a Python file. The chips and the save button subscribe
 * to the file's store themselves, so they follow a save from its start to its result without the
 * toolbar passing anything down.
 */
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
import type { CodePane } from "./useCodePane";
import { useHasCells } from "./useHasCells";
import { useEditorValue } from "./useLiveEditor";

/** What can be done with the file, above its text. */
export function EditorToolbar({ pane }: { pane: CodePane }) {
  // The pane holds whether the switcher is open, not the switcher itself, because Ctrl+P in
  // CodeEditorPane toggles the same value.
  const { editor, filePath, name, extension, language, switcher, isWrapped, isAssistOpen } = pane;
  // A boolean changes only when a selection appears or goes, not with each character it grows by.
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
        <SaveChips pane={pane} />
        <span className="flex-1" />
        {hasSelection && (
          <ToolbarButton
            icon={MessageSquareQuote}
            label="To chat"
            title="Send the selected lines to the chat, with their path and line numbers — nothing is sent until you press Send there"
            onClick={pane.toChat}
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
          onClick={pane.toggleWrap}
        />
        <ToolbarButton
          icon={SquareTerminal}
          title="Terminal  (Ctrl+`)"
          active={pane.terminal.isOpen}
          onClick={pane.toggleTerminal}
        />
        <ToolbarButton
          icon={Sparkles}
          label="AI"
          title="AI assist — runs on the editing model from Settings → Notebook → LaTeX"
          active={isAssistOpen}
          onClick={pane.toggleAssist}
        />
        {filePath && <SaveButton pane={pane} />}
        {language.run === "python" && <PythonButtons pane={pane} />}
        <RunButton pane={pane} />
      </div>
    </div>
  );
}

function SaveChips({ pane: { editor, file } }: { pane: CodePane }) {
  // Takes the whole state, as both the saved text and the error matter here. The error is empty
  // after a successful write, and also when the user decides against overwriting, so neither
  // leaves a chip.
  const { saved, error } = useStore(file.store);
  // Compares contents instead of remembering that an edit took place, so undoing back to the saved
  // text removes the chip. A failed write leaves saved as it was, so "Unsaved" can stand next to
  // the error.
  const isDirty = useEditorValue(editor, (state) => !state.doc.eq(saved), false);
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

function SaveButton({ pane: { file } }: { pane: CodePane }) {
  // Goes from "saving" to "saved", and back to "idle" after the 1600 ms that CodeFile sets. A
  // failed write ends in "error", which shows the plain Save button again, ready for another try.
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

/**
 * Restarting and partial runs are disabled during a run, since they act on the session. Formatting
 * only edits the text and has its own busy state.
 */
function PythonButtons({ pane: { editor, language, runs, ruff, format } }: { pane: CodePane }) {
  // The cell button is left out for a file without cells, where it would have nothing to run.
  const hasCells = useHasCells(editor, language.cells);
  return (
    <>
      <ToolbarButton
        icon={WandSparkles}
        label="Format"
        title="Format with ruff  (Shift+Alt+F) — one undoable edit; nothing is saved"
        busy={ruff.isFormatting}
        onClick={format}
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

/**
 * Run and Stop share one place, so a second run cannot be started from this button while one is
 * going on.
 */
function RunButton({ pane: { language, runs, run } }: { pane: CodePane }) {
  if (runs.isRunning) {
    return <PrimaryButton icon={Square} label="Stop" title="Stop the run" onClick={runs.stop} />;
  }
  return <PrimaryButton icon={Play} label="Run" title={runTitle(language)} onClick={run} />;
}

/**
 * Tells apart three cases: Python, another language with a runner, and none. For a label "Shell",
 * the last two read "Run in the terminal: Shell" and "No runner for Shell".
 */
function runTitle({ run, label }: LanguageRecord): string {
  if (run === "python") return "Run the whole file in a fresh session  (Ctrl+Enter)";
  return run ? `Run in the terminal: ${label}  (Ctrl+Enter)` : `No runner for ${label} — opens the terminal`;
}
