import type { PythonRunResult } from "../../../../bridge/python";
import { fileAddress } from "../../../../bridge/rules/fileAddress";
import { joinPath } from "../../../../bridge/rules/paths";

/** What a code cell holds: its program and the result of the last run. */
export type CodeCellContent = {
  code?: string;
  /** One of `codeCellLanguages`; others are kept and shown as not runnable. */
  language?: string;
  viewMode?: "both" | "code_only" | "output_only";
  stdout?: string;
  stderr?: string;
  /** Older names of `stdout` and `stderr`. */
  output?: string | null;
  error?: string | null;
  /** Data URLs or "app-file:" addresses. */
  plots?: string[];
  /** Null while the cell runs. */
  ok?: boolean | null;
  ranAt?: number | null;
  ranMs?: number | null;
  /** What the output came from. */
  ranCode?: string | null;
};

export const codeCellLanguages: readonly { id: string; label: string }[] = [
  { id: "python", label: "Python" },
  { id: "sympy", label: "SymPy" },
];

const SYMPY_IMPORT = /\b(?:import|from)\s+sympy/;

/** A SymPy cell may leave the import out. */
export function withSympyPrelude(code: string, language: string): string {
  if (language !== "sympy" || SYMPY_IMPORT.test(code)) return code;
  return `import sympy as sp\nfrom sympy import *\ninit_printing()\n\n${code}`;
}

const WARNING = /^(?:.*:\d+:)?\s*\w*Warning:(?:\s|$)/;

/** Parts Python's error output: a warning with its source line does not make a run fail. */
export function splitWarnings(stderr: string): { warnings: string; errors: string } {
  const warnings: string[] = [];
  const errors: string[] = [];
  let isWarning = false;
  for (const line of stderr.split("\n")) {
    isWarning = WARNING.test(line) || (isWarning && (line.trim() === "" || /^\s/.test(line)));
    (isWarning ? warnings : errors).push(line);
  }
  return { warnings: warnings.join("\n").trim(), errors: errors.join("\n").trim() };
}

export function formatRunTime(ms: number): string {
  if (ms < 1000) return `${Math.round(ms)} ms`;
  if (ms < 60_000) return `${(ms / 1000).toFixed(2)} s`;
  const seconds = Math.round(ms / 1000);
  return `${Math.floor(seconds / 60)}m ${seconds % 60}s`;
}

/** What a cell keeps of a run. `projectDir` places the figures that the host saved. */
export function contentOfRun(result: PythonRunResult, projectDir: string | undefined): CodeCellContent {
  const { error } = result;
  const problem = typeof error === "string" ? error : ((error?.user_traceback || error?.message) ?? "");
  const stderr = [result.stderr, problem].filter(Boolean).join("\n").trim();
  const values = shownBy(result, "text/plain").filter((value) => !OF_FIGURE.test(value));
  return {
    stdout: [result.stdout?.trimEnd(), ...values].filter(Boolean).join("\n"),
    stderr,
    ok: result.success !== false && splitWarnings(stderr).errors === "",
    plots: plotsOf(result, projectDir),
  };
}

/** What the program displayed, and the value that it ended with. */
function shownBy({ displays = [], display }: PythonRunResult, type: string): string[] {
  return [...displays, display].flatMap((bundle) => {
    const shown = bundle?.[type];
    return typeof shown === "string" ? [shown] : [];
  });
}

/** Calls that draw answer with parts of their figure, which is shown anyway. */
const OF_FIGURE = /^<Figure>$|<matplotlib\.|^Text\(/;

function plotsOf(result: PythonRunResult, projectDir?: string): string[] {
  const { plots = [], plots_saved: saved = [] } = result;
  if (saved.length > 0)
    return saved.map((path) => (projectDir ? fileAddress(joinPath(projectDir, path)) : path));
  return [...plots, ...shownBy(result, "image/png")].map((plot) =>
    plot.startsWith("data:") ? plot : `data:image/png;base64,${plot}`,
  );
}
