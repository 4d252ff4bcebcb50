/*
 * Draws one notebook cell: its run button, its editor or rendered text, its outputs and its tools.
 * Nothing about the cell is kept in state here; every action calls the notebook with the cell's
 * key, and the result comes back as new props. The frame and the editor can each hold the
 * keyboard, and wantsFocus says which of them shall get it. Keys pressed on the frame itself act
 * on the cell, while those typed in the editor are left to the editor.
 */
import type { EditorView } from "@codemirror/view";
import { ArrowDown, ArrowUp, Play, Trash2 } from "lucide-react";
import { memo, useCallback, useEffect, useRef, type KeyboardEvent } from "react";
import { classNames, fieldLook, IconButton } from "../../shared/controls";
import { Spinner } from "../../shared/status";
import type { IpynbCell, IpynbCellType } from "./ipynb";
import { CellEditor } from "./CellEditor";
import { onCellKey } from "./cellKeys";
import type { FocusPlace, Notebook } from "./notebook";
import { NotebookMarkdown } from "./NotebookMarkdown";
import { OutputView, TextBlock } from "./OutputView";
import type { CellSetup } from "./useCellSetup";

/**
 * JupyterPane narrows the notebook's sets down to plain flags for this one cell, so the shallow
 * comparison of memo can pass over cells that a change did not touch. For that, cell and setup
 * must also stay the same objects until they change.
 */
interface NotebookCellViewProps {
  notebook: Notebook;
  cell: IpynbCell;
  /**
   * Counts from 0; the labels for screen readers add one.
   */
  index: number;
  count: number;
  setup: CellSetup;
  selected: boolean;
  running: boolean;
  queued: boolean;
  /** A markdown or raw cell that is shown as its source. */
  editing: boolean;
  canRun: boolean;
  /** What it has printed, while it runs. */
  printed: string;
  /** Where in this cell the keyboard shall go as soon as it is there. */
  wantsFocus: FocusPlace | null;
}

/** One cell with its outputs. Drawn again only when something of its own has changed. */
export const NotebookCellView = memo(function NotebookCellView(props: NotebookCellViewProps) {
  const { notebook, cell, index, setup, selected, running, queued, editing, canRun, printed, wantsFocus } =
    props;
  const { key, cell_type: type, source } = cell;
  const frame = useRef<HTMLElement>(null);
  const editor = useRef<EditorView>(null);
  const isCode = type === "code";
  // Code always has an editor. Markdown and raw cells have one only while they are edited, and
  // otherwise show their text.
  const hasEditor = isCode || editing;

  useEffect(() => {
    // Also ends the effect when the wish is taken back to null, so focused is called only after a
    // wish was acted on.
    if (!wantsFocus) return;
    // The same wish reaches CellEditor as isWanted, which makes it build a real editor at once
    // instead of waiting its turn. If the cell has no editor, as with rendered markdown, the frame
    // takes the focus instead.
    if (hasEditor && wantsFocus === "editor") editor.current?.focus();
    else frame.current?.focus({ preventScroll: true });
    // Focusing the frame was told not to scroll, so this does it, and only as far as needed to
    // bring the cell into view.
    frame.current?.scrollIntoView({ block: "nearest" });
    notebook.focused();
  }, [wantsFocus, hasEditor, notebook]);

  // Depends on the key and not on the cell, so typing, which replaces the source, does not hand
  // the editor a new callback each time.
  const changeSource = useCallback((text: string) => notebook.changeSource(key, text), [notebook, key]);
  // Kept in a ref, as a new view needs no new drawing. It is null again once the editor is gone.
  const keepView = useCallback((view: EditorView | null) => {
    editor.current = view;
  }, []);

  function onKeyDown(event: KeyboardEvent): void {
    // Events from the editor and the buttons bubble up to here as well. Without this check, a
    // letter typed into the source could be taken for a cell command.
    if (event.target === frame.current) onCellKey(event, notebook, key, index);
  }

  // A press anywhere in the cell selects it in the capture phase, before the button or editor
  // under the pointer handles it. The tabIndex of -1 lets code focus the frame without making
  // every cell a stop for the Tab key.
  return (
    <section
      ref={frame}
      data-cell={key}
      aria-label={`Cell ${index + 1}`}
      tabIndex={-1}
      onPointerDownCapture={() => notebook.select(key)}
      onKeyDown={onKeyDown}
      className={classNames(
        "group/cell relative border-l-2 outline-none focus-visible:bg-violet-50/50",
        selected ? "border-violet-500" : "border-transparent",
      )}
    >
      <div className="flex items-start">
        <div className="flex w-16 shrink-0 justify-end pt-1.5 pr-1">
          {isCode && <RunMark {...{ notebook, cell, running, queued, selected, canRun }} />}
        </div>
        <div className="min-w-0 flex-1">
          {hasEditor ? (
            <CellEditor
              isWanted={wantsFocus === "editor"}
              label={`${isCode ? "Code" : "Text"} of cell ${index + 1}`}
              value={source}
              onChange={changeSource}
              extensions={isCode ? setup.code : setup.text}
              onView={keepView}
            />
          ) : (
            <div
              data-tip="Double-click to edit"
              onDoubleClick={() => notebook.edit(key)}
              className="min-h-8 rounded-md px-3 py-1"
            >
              {type === "raw" ? (
                <pre className="font-mono text-secondary whitespace-pre-wrap">{source}</pre>
              ) : (
                <NotebookMarkdown content={source} className="text-reading" />
              )}
            </div>
          )}
          {(cell.outputs.length > 0 || printed) && (
            <div aria-label={`Output of cell ${index + 1}`} role="group" className="mt-1 flex flex-col gap-1">
              {cell.outputs.map((output, place) => (
                // Outputs have no identity of their own; they are replaced together.
                <OutputView key={place} output={output} />
              ))}
              {printed && <TextBlock text={printed} isFollowed />}
            </div>
          )}
        </div>
      </div>
      <CellTools {...props} />
    </section>
  );
});

/**
 * One button for both actions: it stops a running cell and otherwise asks for a run. A cell that
 * only waits in the queue is not running yet, so pressing it calls runFrom again.
 */
function RunMark({
  notebook,
  cell,
  running,
  queued,
  selected,
  canRun,
}: Pick<NotebookCellViewProps, "notebook" | "cell" | "running" | "queued" | "selected" | "canRun">) {
  // Running wins over queued, and queued over the count: a cell last run as 7 shows [7] at rest,
  // […] while it waits and [*] while it runs. One never run shows a blank, which whitespace-pre
  // keeps from collapsing.
  const label = running ? "*" : queued ? "…" : (cell.execution_count ?? " ");
  return (
    <button
      type="button"
      aria-label={running ? "Stop this cell" : "Run this cell"}
      data-tip={running ? "Stop the run" : "Run this cell  (Ctrl+Enter)"}
      disabled={!canRun}
      onClick={() => (running ? notebook.stop() : notebook.runFrom(cell.key, "stay"))}
      className="flex h-6 items-center gap-1 rounded px-1 font-mono text-[11px] text-faint hover:bg-ink/6 hover:text-ink"
    >
      {running ? (
        <Spinner size={12} />
      ) : (
        <Play
          size={12}
          aria-hidden
          className={classNames(!selected && "opacity-0 group-hover/cell:opacity-100")}
        />
      )}
      <span className="whitespace-pre tabular-nums">[{label}]</span>
    </button>
  );
}

/**
 * Stays in the page for every drawn cell and is hidden by style alone, until the cell is selected
 * or under the pointer. The arrows stop at the ends: of three cells, index 0 cannot move up and
 * index 2 cannot move down, and a single cell can do neither.
 */
function CellTools({ notebook, cell, index, count, selected }: NotebookCellViewProps) {
  return (
    <div
      className={classNames(
        "absolute -top-3 right-2 z-10 flex items-center gap-0.5 rounded-md border border-hairline bg-page px-1 shadow-sm focus-within:flex",
        !selected && "hidden group-hover/cell:flex",
      )}
    >
      <select
        aria-label="Cell type"
        value={cell.cell_type}
        onChange={(event) => notebook.setType(cell.key, event.target.value as IpynbCellType)}
        className={classNames(fieldLook, "h-6 w-24 border-transparent px-1 text-secondary")}
      >
        <option value="code">Code</option>
        <option value="markdown">Markdown</option>
        <option value="raw">Raw</option>
      </select>
      <IconButton
        small
        icon={ArrowUp}
        label="Move up"
        disabled={index === 0}
        onClick={() => notebook.move(cell.key, -1)}
      />
      <IconButton
        small
        icon={ArrowDown}
        label="Move down"
        disabled={index === count - 1}
        onClick={() => notebook.move(cell.key, 1)}
      />
      <IconButton small icon={Trash2} label="Delete cell" onClick={() => notebook.delete(cell.key)} />
    </div>
  );
}
