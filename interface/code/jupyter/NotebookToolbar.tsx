import { Eraser, FileText, Play, Plus, RotateCcw, Save, Square, StepForward, Undo2 } from "lucide-react";
import { Button } from "../../shared/controls";
import { PrimaryButton, StatusChip, ToolbarButton } from "../../shared/editor";
import { Spinner } from "../../shared/status";
import { ipynbKernelName } from "./ipynb";
import type { Notebook, NotebookState } from "./notebook";

export function NotebookToolbar({
  notebook,
  state,
  onOpenAsText,
}: {
  notebook: Notebook;
  state: NotebookState;
  onOpenAsText?(): void;
}) {
  const { document, selected, running, deletions } = state;
  const { canRun } = notebook;
  return (
    <div
      role="toolbar"
      aria-label="Notebook"
      className="@container flex h-11 shrink-0 items-center gap-1.5 border-b border-hairline bg-paper px-3"
    >
      {running ? (
        <PrimaryButton
          accent="violet"
          icon={Square}
          label="Stop"
          title="Stop the running cell"
          onClick={() => notebook.stop()}
        />
      ) : (
        <PrimaryButton
          accent="violet"
          icon={Play}
          label="Run"
          title="Run the selected cell and select the next one  (Shift+Enter; Alt+Enter also adds a cell below)"
          disabled={!canRun || selected === null}
          onClick={() => selected && notebook.runFrom(selected, "next")}
        />
      )}
      <ToolbarButton
        icon={StepForward}
        label="Run all"
        title="Restart the session and run every cell in order, stopping at the first error"
        disabled={!canRun}
        onClick={() => notebook.runAll()}
      />
      <ToolbarButton
        icon={RotateCcw}
        label="Restart"
        title="Forget every variable; the next cell starts from nothing"
        disabled={!canRun}
        onClick={() => notebook.restart()}
      />
      <ToolbarButton
        icon={Eraser}
        label="Clear outputs"
        title="Remove every cell's output"
        onClick={() => notebook.clearOutputs()}
      />
      <InsertButton
        label="Code"
        title="Insert a code cell below the selected one"
        onClick={() => notebook.insertBelowSelected("code")}
      />
      <InsertButton
        label="Markdown"
        title="Insert a markdown cell below the selected one"
        onClick={() => notebook.insertBelowSelected("markdown")}
      />
      {deletions > 0 && (
        <ToolbarButton
          icon={Undo2}
          label="Undo delete"
          title="Put back the last deleted cell"
          onClick={() => notebook.undoDelete()}
        />
      )}
      <span className="min-w-0 flex-1" />
      {document && (
        <span data-tip="The notebook's kernel" className="truncate text-secondary text-faint">
          {ipynbKernelName(document)}
        </span>
      )}
      <SaveChip state={state} />
      <ToolbarButton icon={Save} title="Save  (Ctrl+S)" onClick={() => notebook.save()} />
      {onOpenAsText && (
        <ToolbarButton icon={FileText} title="Open the file as text (the raw JSON)" onClick={onOpenAsText} />
      )}
    </div>
  );
}

/** Two of these have the same sign, so they keep their words longer than other buttons. */
function InsertButton({ label, title, onClick }: { label: string; title: string; onClick(): void }) {
  return (
    <Button icon={Plus} aria-label={label} data-tip={title} onClick={onClick}>
      <span className="@max-2xl:hidden">{label}</span>
    </Button>
  );
}

function SaveChip({ state: { saveState, saveError, isDirty } }: { state: NotebookState }) {
  if (saveState === "error") {
    return (
      <StatusChip tone="error" title={saveError}>
        Not saved
      </StatusChip>
    );
  }
  if (saveState === "saving") {
    return (
      <StatusChip tone="info">
        <span className="flex items-center gap-1">
          <Spinner size={12} />
          Saving
        </span>
      </StatusChip>
    );
  }
  if (isDirty) return <StatusChip tone="warn">Unsaved</StatusChip>;
  return saveState === "saved" ? <StatusChip tone="ok">Saved</StatusChip> : null;
}
