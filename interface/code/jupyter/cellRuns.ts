import type { PythonRunResult } from "../../../bridge/python";
import { baseName, folderOf } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { stopSession } from "../stopSession";
import type { IpynbCell } from "./ipynb";
import { stripIpythonMagics } from "./magics";
import { runResultToOutputs, stream } from "./outputs";

const MOST_PRINTED = 20_000;

interface RunState {
  running: string | null;
  printed: string;
  queued: ReadonlySet<string>;
  note: string | null;
}

interface RunPlace {
  /** Where the file is now. */
  path(): string;
  cell(key: string): IpynbCell | undefined;
  /** Puts a run's outcome into its cell. */
  show(key: string, fields: Partial<IpynbCell>): void;
  onState(state: Partial<RunState>): void;
}

/** A session goes by the path that its file had when it was opened. Another file may have it by now. */
const keysInUse = new Set<string>();

function freeKey(path: string): string {
  const key = keysInUse.has(path) ? freeKey(`${path}'`) : path;
  keysInUse.add(key);
  return key;
}

/** Runs a notebook's cells one after another in a Python session of its own. */
export class CellRuns {
  isWorking = false;
  private queue: string[] = [];
  private isFresh = true;
  private count = 0;
  private printed = "";
  /** Goes up when the file is closed: what still arrives then is nobody's, and must not be saved. */
  private endings = 0;

  private readonly sessionKey: string;
  /** In which the session runs, also after the file was moved to another one. */
  private folder = "";

  constructor(
    path: string,
    private readonly projectId: string,
    private readonly place: RunPlace,
  ) {
    this.sessionKey = freeKey(path);
  }

  enqueue(keys: string[]): void {
    this.queue.push(...keys.filter((key) => !this.queue.includes(key)));
    this.place.onState({ queued: new Set(this.queue) });
    void this.work();
  }

  restart(): void {
    this.empty();
    this.isFresh = true;
    this.count = 0;
  }

  /** Stops the running cell and everything that waits. */
  async stop(): Promise<void> {
    this.empty();
    const note = await stopSession(this.projectId, this.sessionKey);
    if (note) this.place.onState({ note });
  }

  end(): void {
    this.endings += 1;
    this.empty();
    void bridge().pythonEndSession?.(this.projectId, this.sessionKey);
    keysInUse.delete(this.sessionKey);
  }

  private empty(): void {
    this.queue = [];
    this.place.onState({ queued: new Set() });
  }

  private async work(): Promise<void> {
    if (this.isWorking) return;
    this.isWorking = true;
    const stopListening = bridge().onPythonOutput?.(({ sessionKey, text }) => {
      if (sessionKey !== this.sessionKey) return;
      this.printed = (this.printed + text).slice(-MOST_PRINTED);
      this.place.onState({ printed: this.printed });
    });
    try {
      for (let key = this.queue.shift(); key !== undefined; key = this.queue.shift()) {
        this.place.onState({ queued: new Set(this.queue) });
        if (!(await this.runNotebookCell(key))) this.empty();
      }
    } finally {
      stopListening?.();
      this.isWorking = false;
    }
  }

  /** Answers whether the cells behind it may go on. */
  private async runNotebookCell(key: string): Promise<boolean> {
    const cell = this.place.cell(key);
    const execute = bridge().pythonExecute;
    if (cell?.cell_type !== "code" || !execute) return true;
    const { code, skipped, skippedCell } = stripIpythonMagics(cell.source);
    const leftOut = skipped.map((line) => `  ${line}\n`).join("");
    const reason = "Not run here (IPython syntax — use the terminal for shell commands):";
    const first = skipped.length > 0 ? [stream("stderr", `${reason}\n${leftOut}`)] : [];
    this.place.show(key, { outputs: first, execution_count: null });
    if (cell.source.trim() === "" || skippedCell) return true;

    this.printed = "";
    this.place.onState({ running: key, printed: "" });
    const session = this.isFresh ? "fresh" : "continue";
    if (this.isFresh) this.folder = folderOf(this.place.path());
    this.isFresh = false;
    this.count += 1;
    const { count, endings } = this;
    const result = await execute(
      this.projectId || "default-project",
      code,
      this.folder,
      "human",
      baseName(this.place.path()),
      { session, sessionKey: this.sessionKey, displayLast: true },
    ).catch((error: unknown): PythonRunResult => ({ error: messageOf(error) || "Execution failed." }));
    if (endings !== this.endings) return false;
    const outputs = [...first, ...runResultToOutputs(result, count)];
    this.place.show(key, { outputs, execution_count: count });
    this.place.onState({ running: null, printed: "", note: result.session_note ?? null });
    return !result.error;
  }
}
