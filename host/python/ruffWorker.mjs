import { parentPort } from "node:worker_threads";
import { PositionEncoding, Workspace } from "@astral-sh/ruff-wasm-nodejs";

const workspace = new Workspace(
  {
    "target-version": "py313",
    // Cells import what they need, wherever they stand in the file.
    lint: { select: ["E4", "E7", "E9", "F"], ignore: ["E402"] },
  },
  PositionEncoding.Utf32,
);

parentPort.on("message", ({ id, mode, source }) => {
  const findings = mode === "check" ? workspace.check(source) : null;
  if (findings) return parentPort.postMessage({ id, findings });
  try {
    parentPort.postMessage({ id, text: workspace.format(source) });
  } catch (error) {
    // The formatter only knows a byte range; the check knows the line.
    const problem = workspace.check(source).find(({ code }) => code === "invalid-syntax");
    const reason = problem && `${problem.message} (line ${problem.start_location.row})`;
    parentPort.postMessage({ id, error: reason ?? String(error.message) });
  }
});
