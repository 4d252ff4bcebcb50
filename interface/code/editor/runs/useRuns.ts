import { useEffect, useRef, useState } from "react";
import { EditorView } from "@codemirror/view";
import type { PythonRunResult } from "../../../../bridge/python";
import { bridge, messageOf } from "../../../shared/bridge/bridge";
import { cellAtOffset, type LanguageRecord } from "../../../shared/editor";
import { notice } from "../../../shared/notices";
import { stopSession } from "../../stopSession";
import { atLine, dedentLines, selectionLineSpan, textOfLines } from "../lines";

/** Of what a run prints while it goes on. */
const MOST_PRINTED = 20_000;

/** What the last run left to see, or the present one has printed so far. */
export interface RunOutput {
  stdout?: string;
  stderr?: string;
  error?: string;
  sessionNote?: string;
  /** PNG, as Base64. */
  plots?: string[];
  usingFallback?: boolean;
  timeMs?: number;
  /** What ran. */
  scopeLabel?: string;
}

interface RunSubject {
  view: EditorView | null;
  language: LanguageRecord;
  fileName: string;
  filePath?: string;
  projectId: string;
  projectDir?: string;
  save(): Promise<boolean>;
}

/** Runs Python from an editor: the whole file anew, cells and lines in a session that keeps its variables. */
export function useRuns(read: () => RunSubject) {
  /** How many runs are under way or wait for their turn. */
  const [pending, setPending] = useState(0);
  const [output, setOutput] = useState<RunOutput | null>(null);
  const session = useRef<{ key: string; projectId: string } | null>(null);
  const startsFresh = useRef(false);
  const last = useRef(Promise.resolve());
  /** Goes up when what waits is not to run any more. */
  const round = useRef(0);

  useEffect(
    () => () => {
      if (session.current) void bridge().pythonEndSession?.(session.current.projectId, session.current.key);
    },
    [],
  );

  /** Runs after what was started before, unless that fails or is stopped. */
  function runPython(code: string, scopeLabel: string, isWholeFile = false): void {
    const started = round.current;
    setPending((count) => count + 1);
    last.current = last.current.then(async () => {
      if (started === round.current) await runNow(code, scopeLabel, isWholeFile);
      setPending((count) => count - 1);
    });
  }

  async function runNow(code: string, scopeLabel: string, isWholeFile: boolean): Promise<void> {
    const { filePath, fileName, projectId, projectDir = ".", save } = read();
    const execute = bridge().pythonExecute;
    if (!execute) return;
    const key = filePath ?? fileName;
    session.current = { key, projectId };
    setOutput(null);
    const started = performance.now();
    let printed = "";
    const stopListening = bridge().onPythonOutput?.(({ sessionKey, text }) => {
      if (sessionKey !== key) return;
      printed = (printed + text).slice(-MOST_PRINTED);
      setOutput({ stdout: printed, scopeLabel });
    });
    let next: RunOutput;
    try {
      // What runs is the editor's text; a failed save says so by itself.
      if (filePath) await save();
      const kind = isWholeFile || startsFresh.current ? "fresh" : "continue";
      startsFresh.current = false;
      const options = { session: kind, sessionKey: key } as const;
      const result = await execute(projectId, code, projectDir, "human", fileName, options);
      next = { ...outputOf(result), timeMs: result.executionTime };
    } catch (failure) {
      next = { error: messageOf(failure) || "Execution failed." };
    } finally {
      stopListening?.();
    }
    if (next.error) round.current += 1;
    setOutput({ ...next, timeMs: next.timeMs ?? performance.now() - started, scopeLabel });
  }

  function runWholeFile(): void {
    const { view } = read();
    if (view) runPython(view.state.doc.toString(), "whole file", true);
  }

  /** Leaves the cursor in the next cell, so that the same key runs it. */
  function runCell(): void {
    const { view, language } = read();
    if (!view) return;
    const { doc, selection } = view.state;
    const cell = cellAtOffset(doc.toString(), selection.main.head, language.cells);
    if (cell.to < doc.length) {
      const anchor = cell.to + 1;
      view.dispatch({ selection: { anchor }, effects: EditorView.scrollIntoView(anchor, { y: "nearest" }) });
    }
    const label = `cell ${cell.index}${cell.title ? ` · ${cell.title}` : ""}`;
    runPython(atLine(cell.startLine, doc.sliceString(cell.from, cell.to)), label);
  }

  function runSelectedLines(): void {
    const { view } = read();
    if (!view) return;
    const { main } = view.state.selection;
    const lines = selectionLineSpan(view.state, main);
    const count = lines.last - lines.first + 1;
    const label = main.empty ? `line ${lines.first}` : `selection (${count} lines)`;
    runPython(atLine(lines.first, dedentLines(textOfLines(view.state, lines))), label);
  }

  function restartSession(): void {
    startsFresh.current = true;
    setOutput({ stdout: "Session cleared. The next run starts with no variables defined." });
  }

  /** Ends the run that is under way; what waits does not start. */
  async function stop(): Promise<void> {
    round.current += 1;
    if (!session.current) return;
    const note = await stopSession(session.current.projectId, session.current.key);
    if (note) notice(note);
  }

  const isRunning = pending > 0;
  return { isRunning, output, setOutput, runWholeFile, runCell, runSelectedLines, restartSession, stop };
}

function outputOf(result: PythonRunResult): RunOutput {
  const { stdout, stderr, error, session_note: sessionNote, plots, usingFallback } = result;
  return {
    stdout,
    stderr,
    error: typeof error === "string" ? error : error?.user_traceback || error?.message,
    sessionNote,
    plots: Array.isArray(plots) ? plots : [],
    usingFallback,
  };
}
