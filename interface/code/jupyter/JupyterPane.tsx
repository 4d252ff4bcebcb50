/*
 * Shows a notebook as a virtual list of cells, with a toolbar and notices above it. The notebook
 * object owns the state: this pane subscribes to it, draws each snapshot, and sends edits back as
 * method calls that lead to the next snapshot. When a cell is to get the focus, the list first
 * scrolls to it, since a cell far out of view may not be mounted; the cell's own view then takes
 * the keyboard. Changes to the file on disk are passed to the notebook for as long as the pane is
 * mounted.
 */
import { NotebookText, X } from "lucide-react";
import { useEffect, useRef, useState, useSyncExternalStore, type KeyboardEvent } from "react";
import { VList, type VListHandle } from "virtua";
import { folderOf } from "../../../bridge/rules/paths";
import { Button, IconButton } from "../../shared/controls";
import { onFileChanged } from "../../shared/files/fileChanges";
import { EmptyState, PaneLoading } from "../../shared/status";
import { PictureFolder } from "../../shared/text";
import { useUnsavedWork } from "../../shared/unsaved";
import { CellInsertBar } from "./CellInsertBar";
import { indexOfCell } from "./cells";
import { ipynbKernelName } from "./ipynb";
import { keepOpen, notebookAt } from "./movedNotebooks";
import { NotebookCellView } from "./NotebookCellView";
import { NotebookToolbar } from "./NotebookToolbar";
import { useCellSetup } from "./useCellSetup";

/** A guess for cells that were never shown. With a low one, many would be drawn before the first is measured. */
const USUAL_HEIGHT = 160;

export interface JupyterPaneProps {
  filePath: string;
  title: string;
  /**
   * Becomes an empty string when left out, and is part of the key that tells one open notebook
   * from another.
   */
  projectId?: string;
  /** Shows the file's JSON in the code editor. */
  onOpenAsText?(): void;
}

export default function JupyterPane({ filePath, projectId = "", ...rest }: JupyterPaneProps) {
  // Another file or project is another notebook, with a session of its own.
  return (
    <PictureFolder value={folderOf(filePath)}>
      <OpenNotebook key={`${projectId}\n${filePath}`} filePath={filePath} projectId={projectId} {...rest} />
    </PictureFolder>
  );
}

function OpenNotebook({ filePath, projectId = "", title, onOpenAsText }: JupyterPaneProps) {
  // Looked up once for each mount. A changed path or project arrives as a new mount through the
  // key in JupyterPane, so this need not follow the props.
  const [notebook] = useState(() => notebookAt(filePath, projectId));
  // React compares snapshots by identity, so read has to answer the same object until something
  // changes; a fresh one at each call would draw without end. Both functions are handed over bare
  // and must work without being called on the notebook.
  const state = useSyncExternalStore(notebook.subscribe, notebook.read);
  const setup = useCellSetup(notebook);
  const list = useRef<VListHandle>(null);
  const { document, failure, focus, note } = state;
  const cells = document?.cells ?? [];
  useUnsavedWork(notebook.saver);
  // The cleanup goes backwards: it stops listening for file changes first, then gives up its hold
  // on the notebook.
  useEffect(() => {
    const leave = keepOpen(notebook, filePath);
    const stop = onFileChanged(filePath, () => void notebook.follow());
    return () => {
      stop();
      leave();
    };
  }, [notebook, filePath]);

  // Negative when no cell is to be focused, which the effect below takes as nothing to scroll to.
  const focusIndex = indexOfCell(cells, focus);
  useEffect(() => {
    if (focusIndex >= 0) list.current?.scrollToIndex(focusIndex, { align: "nearest" });
  }, [focusIndex]);

  async function openAsText(): Promise<void> {
    // Waits for pending changes to be written, so that the text view can read them from the file.
    // A failed write is swallowed here and the text view opens all the same.
    await notebook.saver.flush().catch(() => undefined);
    onOpenAsText?.();
  }

  function onKeyDown(event: KeyboardEvent): void {
    // Lower case also catches the "S" that comes with Shift or Caps Lock. Ctrl and Cmd both count.
    if (event.key.toLowerCase() !== "s" || !(event.ctrlKey || event.metaKey)) return;
    // Keeps the browser from opening its own save dialog.
    event.preventDefault();
    notebook.save();
  }

  // Comes before the check for a document, so a failure is shown whether or not there is one. The
  // button here opens the text directly, without the flush in openAsText.
  if (failure !== null) {
    return (
      <EmptyState
        tone="problem"
        icon={NotebookText}
        title={`${title} could not be opened as a notebook.`}
        actions={onOpenAsText && <Button onClick={onOpenAsText}>Open the file as text</Button>}
      >
        {failure}
      </EmptyState>
    );
  }
  // Neither a failure nor a document means that the notebook is still being read.
  if (!document) return <PaneLoading label="Opening notebook…" variant="lines" />;

  // The selected one has the keyboard, also while the outputs above it push it out of view.
  const kept = cells.flatMap(({ key }, index) =>
    key === state.selected || state.touched.has(key) ? [index] : [],
  );
  // keepMounted takes places, not keys, so they are worked out again at each render: with cells a,
  // b and c, where b is selected and c touched, kept is [1, 2]. Each insert bar passes the index
  // of the cell below it and the last bar the count, so three cells offer the places 0 to 3.
  return (
    <div className="flex h-full min-h-0 flex-col bg-paper" onKeyDown={onKeyDown}>
      <NotebookToolbar
        notebook={notebook}
        state={state}
        onOpenAsText={onOpenAsText && (() => void openAsText())}
      />
      {!notebook.canRun && (
        <p className="border-b border-amber-200 bg-amber-50 px-4 py-1.5 text-amber-950">
          This notebook's kernel is {ipynbKernelName(document)}. You can read, edit and save it here; only
          Python notebooks run in this app.
        </p>
      )}
      {note && (
        <div className="flex items-center gap-2 border-b border-hairline bg-desk py-0.5 pr-1 pl-4 text-secondary">
          <p role="status" className="min-w-0 flex-1 wrap-anywhere">
            {note}
          </p>
          <IconButton small icon={X} label="Dismiss" onClick={() => notebook.dismissNote()} />
        </div>
      )}
      <VList
        ref={list}
        role="region"
        aria-label="Notebook cells"
        keepMounted={kept}
        bufferSize={400}
        itemSize={USUAL_HEIGHT}
        className="min-h-0 flex-1 py-3 [scrollbar-gutter:stable]"
      >
        {cells.map((cell, index) => (
          <div key={cell.key} className="mx-auto max-w-[980px] pr-8 pl-2">
            <CellInsertBar onInsert={(type) => notebook.insert(type, index)} />
            <NotebookCellView
              notebook={notebook}
              cell={cell}
              index={index}
              count={cells.length}
              setup={setup}
              selected={state.selected === cell.key}
              running={state.running === cell.key}
              queued={state.queued.has(cell.key)}
              editing={state.editing.has(cell.key)}
              canRun={notebook.canRun}
              printed={state.running === cell.key ? state.printed : ""}
              wantsFocus={focus === cell.key ? state.focusPlace : null}
            />
          </div>
        ))}
        <div className="mx-auto max-w-[980px]">
          {cells.length === 0 && (
            <p className="pt-8 text-center text-soft">This notebook has no cells. Add one with + Code.</p>
          )}
          <CellInsertBar always onInsert={(type) => notebook.insert(type, cells.length)} />
        </div>
      </VList>
    </div>
  );
}
