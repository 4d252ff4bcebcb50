/*
 * Runs cells through the desktop bridge and writes the outcome into their blocks. A run is
 * checked, marked as running, cleared of its old result, awaited and stored; a stop request finds
 * it by the same name. Which cells run is kept per canvas outside the content, so a component can
 * follow it and a cell can go out of view meanwhile.
 */
import { useStore } from "zustand";
import { createStore, type StoreApi } from "zustand/vanilla";
import { bridge, isDesktop, messageOf } from "../../../shared/bridge/bridge";
import { useCanvas, type Canvas } from "../../state/canvas";
import type { CanvasPlace } from "../../state/canvasState";
import { contentOfRun, withSympyPrelude, type CodeCellContent } from "./codeCell";

/** Where the cells of a notebook run. */
export interface CodeEngine {
  kind: "desktop" | "offline";
  label: string;
  ready: boolean;
}

/**
 * Needs the desktop, a project and a bridge that can execute. The order matters: the bridge is
 * asked only after the first two hold.
 */
export function codeEngineOf(place: CanvasPlace): CodeEngine {
  return isDesktop() && place.projectId && bridge().pythonExecute
    ? { kind: "desktop", label: "Desktop engine", ready: true }
    : { kind: "offline", label: "No engine", ready: false };
}

/** The ids of the cells that run now; a cell may be out of view meanwhile. */
const running = new WeakMap<Canvas, StoreApi<ReadonlySet<string>>>();

/**
 * Makes the store at the first request and returns the same one afterwards, so `useIsRunning` and
 * `runCodeCell` share it. The weak map lets it go together with its canvas.
 */
function runningIn(canvas: Canvas): StoreApi<ReadonlySet<string>> {
  const known = running.get(canvas) ?? createStore<ReadonlySet<string>>(() => new Set());
  running.set(canvas, known);
  return known;
}

/**
 * The selector gives a boolean, so a cell renders again only when its own state changes, not when
 * another cell starts.
 */
export function useIsRunning(id: string): boolean {
  return useStore(runningIn(useCanvas()), (ids) => ids.has(id));
}

/**
 * Leaves out `ranCode`, which a starting run keeps until its result is in and clearing resets. The
 * older names are emptied too, so no earlier text remains under them.
 */
const EMPTIED: CodeCellContent = {
  stdout: "",
  stderr: "",
  output: "",
  plots: [],
  error: null,
  ranAt: null,
  ranMs: null,
};

export function clearOutput(canvas: Canvas, id: string): void {
  canvas.objects.patchContent(id, { ...EMPTIED, ranCode: null });
}

/**
 * Starting and stopping must build the same name, or an interrupt would not reach its run. The
 * block "b1" runs as "canvas_cell b1".
 */
function runNameOf(id: string): string {
  return `canvas_cell ${id}`;
}

/**
 * Only asks for the interrupt. The cell counts as running until the awaited call in `runCodeCell`
 * settles.
 */
export function stopCodeCell({ place }: Canvas, id: string): void {
  void bridge().pythonInterrupt?.(place.projectId ?? "", runNameOf(id));
}

/** Runs a cell as it is now. Everything that comes of it is written into the block. */
export async function runCodeCell(canvas: Canvas, id: string): Promise<void> {
  const { objects, place } = canvas;
  const { code = "", language = "python" } = (objects.byId.get(id)?.content ?? {}) as CodeCellContent;
  // Used before the cell is marked as running, so there is nothing to undo afterwards.
  const refuse = (stderr: string): void => objects.patchContent(id, { stderr, stdout: "", ok: false });
  if (code.trim() === "") return refuse("This cell is empty.");
  const execute = codeEngineOf(place).ready ? bridge().pythonExecute : undefined;
  if (!execute) {
    return refuse(
      "No Python engine is available. Open a project on the desktop, or connect this tablet to Quillmar.",
    );
  }
  const store = runningIn(canvas);
  // A second press during a run does nothing. No await stands between this check and the mark
  // below, so two quick presses cannot both pass.
  if (store.getState().has(id)) return;
  // A new set is needed because the store notices a change by identity. `true` replaces the state;
  // merging would turn the set into a plain object without `has`.
  store.setState((ids) => new Set(ids).add(id), true);
  objects.patchContent(id, { ...EMPTIED, isOutdated: false, ok: null });
  const started = Date.now();
  const finish = (result: CodeCellContent): void =>
    objects.patchContent(id, { ...result, ranMs: Date.now() - started, ranAt: Date.now() });
  try {
    const program = withSympyPrelude(code, language);
    const { projectId = "", projectDir = "" } = place;
    const options = { sessionKey: runNameOf(id), displayLast: true };
    const result = await execute(projectId, program, projectDir, "human", "canvas_cell", options);
    // Keeps the code as typed, without the SymPy lines put before it, since the header compares it
    // with the cell. Code edited during the run therefore shows as stale afterwards.
    finish({ ...contentOfRun(result, projectDir), ranCode: code });
  } catch (error) {
    // Reached when the call itself throws; an error reported in the result goes through
    // `contentOfRun`.
    finish({ stdout: "", stderr: `Execution error: ${messageOf(error)}`, ok: false });
  } finally {
    // Also happens after a failure; otherwise the cell would refuse every later run.
    store.setState((ids) => new Set([...ids].filter((other) => other !== id)), true);
  }
}
