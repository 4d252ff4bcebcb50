/*
 * Draws the output of a run from its props and keeps no state of its own. The header offers
 * actions according to what the result holds, and the area below shows a spinner, the result, both
 * or a hint. Both appear together while a run prints, because useRuns hands over partial output
 * before the final one. Result lays out the pieces and leaves long text to PrintedText and images
 * to Figures.
 */
import { Sparkles, Trash2, TriangleAlert } from "lucide-react";
import type { ReactNode } from "react";
import { Button, classNames, IconButton } from "../../../shared/controls";
import { Spinner } from "../../../shared/status";
import { Figures } from "./Figures";
import { PrintedText } from "./PrintedText";
import type { RunOutput } from "./useRuns";

interface RunOutputPanelProps {
  running: boolean;
  /**
   * Null before the first run and again at the start of each run, until something is printed.
   */
  result: RunOutput | null;
  fixBusy: boolean;
  onFixWithAi(): void;
  onClear(): void;
  /** Answers whether the figure was saved. */
  onSavePlot(base64: string, index: number): Promise<boolean>;
}

/** What the last run printed and drew. */
export function RunOutputPanel(props: RunOutputPanelProps) {
  const { running, result, fixBusy, onFixWithAi, onClear, onSavePlot } = props;
  // The time is compared with undefined, so 0 ms still shows, and partial output, which has no
  // time, shows none. Clearing is offered only after the run, since the next printed piece would
  // bring the earlier text back. In the reversed column the spinner comes last, and its auto
  // margin takes up the free space below, so short output starts at the top.
  return (
    <section aria-label="Output" className="flex h-full min-w-0 flex-col bg-page">
      <header className="flex h-9 shrink-0 items-center gap-2 border-b border-hairline pr-1 pl-3">
        <h3 className="min-w-0 flex-1 truncate font-medium" data-tip={result?.scopeLabel}>
          Output
          {result?.scopeLabel && <span className="font-normal text-faint"> · {result.scopeLabel}</span>}
        </h3>
        {result?.timeMs !== undefined && (
          <span className="text-secondary text-faint tabular-nums">{Math.round(result.timeMs)} ms</span>
        )}
        {(result?.error || result?.stderr) && (
          <Button
            small
            icon={Sparkles}
            busy={fixBusy}
            data-tip="Send the error and the file to the fast model. Its fix opens as a diff; nothing changes until you accept it"
            onClick={onFixWithAi}
          >
            Fix with AI
          </Button>
        )}
        {result && !running && <IconButton small icon={Trash2} label="Clear output" onClick={onClear} />}
      </header>
      <div
        className={classNames(
          "@container-size flex min-h-0 flex-1 gap-3 overflow-auto p-3",
          // Turned round, the newest lines stay in view.
          running ? "flex-col-reverse" : "flex-col",
        )}
      >
        {running && (
          <p role="status" className="mb-auto flex items-center gap-2 text-soft">
            <Spinner /> Running…
          </p>
        )}
        {!running && !result && <NothingYet />}
        {result && <Result result={result} onSavePlot={onSavePlot} />}
      </div>
    </section>
  );
}

/**
 * Returns a fragment, so its blocks are direct flex items of the scrolling area and share its gap
 * and direction. Partial output from useRuns holds only stdout, so the reversed direction mixes up
 * no blocks during a run.
 */
function Result({ result, onSavePlot }: { result: RunOutput } & Pick<RunOutputPanelProps, "onSavePlot">) {
  // Partial output and plain messages come without plots; the empty default lets the length be
  // read below.
  const { usingFallback, plots = [], error, stderr, stdout, sessionNote } = result;
  // A session note or the fallback warning does not count as output, so the hint can appear beside
  // them. Empty strings count as nothing printed.
  const isSilent = !stdout && !stderr && !error && plots.length === 0;
  return (
    <>
      {usingFallback && (
        <p className="flex gap-2 rounded-md bg-amber-50 px-2 py-1.5 text-secondary text-amber-900">
          <TriangleAlert size={14} aria-hidden className="mt-0.5 shrink-0" />
          Ran on the system Python — this project has no virtual environment yet, so packages installed here
          are not isolated.
        </p>
      )}
      {plots.length > 0 && <Figures plots={plots} onSave={onSavePlot} />}
      {error && (
        <div role="alert" className="rounded-md border border-rose-200 bg-rose-50 px-2.5 py-2 text-rose-900">
          <PrintedText text={error} />
        </div>
      )}
      {stderr && (
        <Stream name="stderr" look="text-amber-900">
          <PrintedText text={stderr} />
        </Stream>
      )}
      {stdout && (
        <Stream name="stdout">
          <PrintedText text={stdout} />
        </Stream>
      )}
      {sessionNote && <p className="text-secondary text-soft">{sessionNote}</p>}
      {isSilent && (
        <p className="text-soft">
          Finished with no output. Add a <code className="font-mono">print()</code> or a{" "}
          <code className="font-mono">plt.show()</code>.
        </p>
      )}
    </>
  );
}

/**
 * Keeps stderr and stdout apart when a run leaves both. The look applies to the whole block, but
 * the heading has a faint colour of its own.
 */
function Stream({ name, look, children }: { name: string; look?: string; children: ReactNode }) {
  return (
    <div className={classNames("min-w-0", look)}>
      <h4 className="mb-1 text-[11px] text-faint">{name}</h4>
      {children}
    </div>
  );
}

/**
 * Appears only with neither a run nor a result. The auto margins centre it in the flex area both
 * ways.
 */
function NothingYet() {
  return (
    <div className="m-auto max-w-60 text-center text-soft">
      <p className="mb-1 font-medium text-ink">Nothing has run yet</p>
      <p>
        Press <Key>Ctrl</Key> + <Key>↵</Key>. Figures from <code className="font-mono">plt.show()</code>{" "}
        appear here.
      </p>
    </div>
  );
}

function Key({ children }: { children: ReactNode }) {
  return <kbd className="rounded border border-edge bg-paper px-1 font-sans text-[11px]">{children}</kbd>;
}
