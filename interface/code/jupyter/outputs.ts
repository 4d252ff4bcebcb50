/*
 * Turns the result of one Python run into the output records that a notebook cell stores, and
 * strips colour codes from text. Parts of the result that are empty or missing leave no record, so
 * a run that gave nothing yields an empty list.
 */
import type { PythonRunResult } from "../../../bridge/python";
import { isRecord, type IpynbOutput } from "./ipynb";

/** One run's result as a notebook stores it. */
export function runResultToOutputs(result: PythonRunResult, count: number): IpynbOutput[] {
  const { stdout, stderr, displays, plots, display, error } = result;
  const shown = (data: Record<string, unknown>): IpynbOutput => ({
    output_type: "display_data",
    data,
    metadata: {},
  });
  // The order goes by kind, not by when things were printed: all of stdout comes before the first
  // figure, and the error closes the list.
  return [
    ...(stdout ? [stream("stdout", stdout)] : []),
    ...(displays ?? []).filter(isRecord).map(shown),
    ...(plots ?? []).map((plot) => shown({ "image/png": plot, "text/plain": "<Figure>" })),
    ...(stderr ? [stream("stderr", stderr)] : []),
    ...(isRecord(display)
      ? [{ output_type: "execute_result", execution_count: count, data: display, metadata: {} }]
      : []),
    ...(error ? [errorOutput(error)] : []),
  ];
}

export function stream(name: "stdout" | "stderr", text: string): IpynbOutput {
  return { output_type: "stream", name, text };
}

function errorOutput(error: NonNullable<PythonRunResult["error"]>): IpynbOutput {
  if (typeof error === "string") {
    return { output_type: "error", ename: "Error", evalue: error, traceback: [error] };
  }
  const ename = error.type || "Error";
  // Without a user traceback, type "ValueError" and message "bad" give the single line
  // "ValueError: bad".
  const traceback = error.user_traceback ? error.user_traceback.split("\n") : [`${ename}: ${error.message}`];
  return { output_type: "error", ename, evalue: error.message ?? "", traceback };
}

/** The text without a terminal's colours. */
export function stripAnsi(text: string): string {
  return text.replace(/\u001b\[[\d;?]*[A-Za-z]/g, "");
}
