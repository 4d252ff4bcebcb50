/*
 * Draws a code cell on the canvas: a row of controls, the program as an editor or as coloured
 * text, and the result of the last run. What is shown comes from the block's content, so the
 * controls write small changes into it through the canvas and the view follows. A run is started
 * with just the canvas and the block's id, and `runCodeCell` writes the result into that same
 * content. Whether the cell is running is asked of `useIsRunning`, because the content does not
 * say so reliably. The editor is a module of its own, and read-only code stands in for it until it
 * has loaded.
 */
import { Check, Copy, Cpu, Play, CircleStop } from "lucide-react";
import { copyText } from "../../../shared/clipboard/clipboard";
import { Button, classNames, IconButton, SelectField } from "../../../shared/controls";
import { useAsyncAction } from "../../../shared/notices";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import { codeCellLanguages, type CodeCellContent } from "./codeCell";
import { CodeOutput } from "./CodeOutput";
import { CodeView } from "./CodeView";
import { loadedModule } from "./loadedModule";
import { codeEngineOf, runCodeCell, stopCodeCell, useIsRunning } from "./runCodeCell";

/** Whoever makes a new cell loads it first, so that typing can begin at once. */
export const cellEditor = loadedModule(() => import("./CellEditor"));

/**
 * View mode and editing are independent of each other: `output_only` hides the code even while the
 * block is being edited, and `code_only` hides the output even when there is one.
 */
export function CodeCellBlock({ block, isSelected }: BlockViewProps<CodeCellContent>) {
  const canvas = useCanvas();
  // These defaults fill in only for fields that are undefined, so a language that is not in the
  // list stays as it was saved.
  const { code = "", language = "python", viewMode = "both" } = block.content;
  // Hands over the id and not the code: `runCodeCell` reads the code from the canvas when it is
  // called, not from this render. The promise can be dropped because the outcome is written into
  // the block.
  const run = (): void => void runCodeCell(canvas, block.id);
  // Asks for the editor as soon as a cell is on show, even one that is not being edited. It is
  // null until the module is there; if loading fails, `CodeView` stays in its place.
  const CellEditor = cellEditor.use()?.CellEditor;
  // Decides only whether the notice shows. A cell saved as "r" matches no entry, so the notice
  // names "r" and the content keeps it until another language is picked.
  const isRunnable = codeCellLanguages.some((known) => known.id === language);
  return (
    <div className="flex flex-col gap-2">
      <Header id={block.id} content={block.content} onRun={run} />
      {!isRunnable && (
        <p className="rounded-md bg-amber-50 px-2.5 py-1.5 text-secondary text-amber-900">
          This cell was saved as <b>{language}</b>. Canvas cells run Python only — pick Python or SymPy above
          to make it runnable.
        </p>
      )}
      {viewMode !== "output_only" &&
        (block.isEditing ? (
          <>
            {CellEditor ? (
              <CellEditor
                code={code}
                autoFocus={isSelected}
                onChange={(changed) => canvas.objects.editContent(block.id, { code: changed })}
                onRun={run}
              />
            ) : (
              <CodeView code={code} language={language} />
            )}
            <div className="flex items-center gap-2">
              <span className="flex-1 text-secondary text-faint">Ctrl+Enter runs the cell</span>
              <Button small onClick={() => canvas.objects.toggleEditing(block.id, false)}>
                Done
              </Button>
            </div>
          </>
        ) : (
          <CodeView code={code || `# ${language} cell`} language={language} />
        ))}
      {viewMode !== "code_only" && <CodeOutput id={block.id} content={block.content} />}
    </div>
  );
}

/**
 * `as const` keeps each mode a literal type, so that `view.mode` fits the union of `viewMode` when
 * a button writes it; as a plain string it would not.
 */
const VIEWS = [
  { mode: "both", label: "Both", tip: "Show code and output" },
  { mode: "code_only", label: "Code", tip: "Show code only" },
  { mode: "output_only", label: "Output", tip: "Show output only" },
] as const;

/**
 * `onRun` comes from the block, so that the button here and the editor's shortcut start a run in
 * the same way.
 */
function Header({ id, content, onRun }: { id: string; content: CodeCellContent; onRun(): void }) {
  const canvas = useCanvas();
  // `ranCode` has no default, because its absence means that there is no run to compare the code
  // with.
  const { code = "", language = "python", viewMode = "both", ranCode } = content;
  const isRunning = useIsRunning(id);
  const engine = codeEngineOf(canvas.place);
  // After a run of "x = 1", typing "x = 2" makes the output stale, and typing "x = 1" again makes
  // it current. The loose comparison covers both undefined (never run) and null (output cleared).
  // A new run keeps the old `ranCode` until its result is in, so without the check of `isRunning`
  // the mark would show while edited code runs.
  const isStale = !isRunning && ranCode != null && ranCode !== code;
  const copy = useAsyncAction(() => copyText(code));
  // A language outside the list gets an option of its own and a wider field; otherwise the select
  // would have no option that matches its value.
  const isKnown = codeCellLanguages.some((known) => known.id === language);
  // Only the named fields are passed on, so changing the language or the view leaves the code and
  // its output alone.
  const patch = (change: CodeCellContent): void => canvas.objects.patchContent(id, change);
  return (
    <div data-export-ignore className="@container flex flex-wrap items-center gap-1">
      <div className={isKnown ? "w-22" : "w-44"}>
        <SelectField
          label="Language"
          hideLabel
          value={language}
          onChange={(event) => patch({ language: event.target.value })}
          className="h-7 pr-0! pl-2!"
        >
          {codeCellLanguages.map((known) => (
            <option key={known.id} value={known.id}>
              {known.label}
            </option>
          ))}
          {!isKnown && <option value={language}>{`${language} (not runnable)`}</option>}
        </SelectField>
      </div>
      <span
        data-tip={
          engine.ready
            ? `This cell runs on your PC (${engine.label}).`
            : "No Python engine is available here. Connect to Quillmar to run cells."
        }
        className={classNames(
          "flex h-5 items-center gap-1 rounded px-1.5 text-[11px]",
          engine.ready ? "bg-emerald-50 text-emerald-800" : "bg-red-50 text-red-800",
        )}
      >
        <Cpu size={12} aria-hidden />
        {/* A narrow cell keeps its buttons in one line. */}
        <span className="@max-[31rem]:sr-only">{engine.label}</span>
      </span>
      <span role="group" aria-label="Shown" className="flex rounded-md bg-ink/6 p-0.5">
        {VIEWS.map((view) => (
          <button
            key={view.mode}
            type="button"
            data-tip={view.tip}
            aria-pressed={viewMode === view.mode}
            onClick={() => patch({ viewMode: view.mode })}
            className="h-6 rounded px-1 text-secondary text-soft @min-[31rem]:px-1.5 aria-pressed:bg-page aria-pressed:text-ink aria-pressed:shadow-sm"
          >
            {view.label}
          </button>
        ))}
      </span>
      {/* They stay together when the cell is too narrow for one line. */}
      <span className="ml-auto flex items-center gap-1">
        {isStale && (
          <span
            data-tip="The code changed after this output was produced. Run it again."
            className="rounded bg-amber-100 px-1.5 py-0.5 text-[11px] text-amber-900"
          >
            Stale
          </span>
        )}
        <IconButton
          small
          icon={copy.state === "done" ? Check : Copy}
          label="Copy code"
          onClick={() => void copy.run()}
        />
        {isRunning && (
          <IconButton
            small
            icon={CircleStop}
            label="Stop this run"
            onClick={() => stopCodeCell(canvas, id)}
          />
        )}
        <Button
          small
          look={isStale ? "bare" : "solid"}
          icon={Play}
          busy={isRunning}
          data-tip={engine.ready ? "Run this cell" : "Connect to your PC to run this cell"}
          onClick={onRun}
          className={isStale ? "bg-amber-700 text-white hover:bg-amber-800 active:bg-amber-900" : undefined}
        >
          {isRunning ? <span className="@max-[31rem]:sr-only">Running…</span> : "Run"}
        </Button>
      </span>
    </div>
  );
}
