import { baseName, folderOf } from "../../../bridge/rules/paths";
import type { PythonRunResult } from "../../../bridge/python";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { chooseAction } from "../../shared/dialogs";
import { Saver, type SaveState } from "../../shared/unsaved";
import { changeCell, indexOfCell, insertCell, moveCell, withoutOutputs, withType } from "./cells";
import {
  ipynbKernelLanguage,
  ipynbKernelName,
  newIpynbCell,
  parseIpynb,
  type IpynbCell,
  type IpynbCellType,
  type IpynbDocument,
} from "./ipynb";
import { stripIpythonMagics } from "./magics";
import { NotebookFile } from "./notebookFile";
import { runResultToOutputs, stream } from "./outputs";

const AUTOSAVE = 1500;
const MOST_DELETED = 20;

export interface NotebookState {
  /** Null while the file is being read and after a failure. */
  document: IpynbDocument | null;
  failure: string | null;
  selected: string | null;
  /** The cell to which the keyboard shall go. */
  focus: string | null;
  /** Cells whose editors have a history, so that they are kept while they are out of view. */
  touched: ReadonlySet<string>;
  /** Markdown and raw cells that are shown as editors. */
  editing: ReadonlySet<string>;
  running: string | null;
  queued: ReadonlySet<string>;
  /** Shown in a bar under the toolbar. */
  note: string | null;
  isDirty: boolean;
  saveState: SaveState;
  saveError: string;
  /** How many deletions can be taken back. */
  deletions: number;
}

const START: NotebookState = {
  document: null,
  failure: null,
  selected: null,
  focus: null,
  touched: new Set(),
  editing: new Set(),
  running: null,
  queued: new Set(),
  note: null,
  isDirty: false,
  saveState: "idle",
  saveError: "",
  deletions: 0,
};

/** What a cell asks to happen after it was run or rendered. */
export type CellCommand = "next" | "stay" | "insert";

/** One open notebook file: its cells, its Python session and its saving. */
export class Notebook {
  private state = START;
  private readonly listeners = new Set<() => void>();
  private queue: string[] = [];
  private isWorking = false;
  private isFresh = true;
  private count = 0;
  private deleted: { cell: IpynbCell; index: number }[] = [];
  readonly saver: Saver;
  private readonly file: NotebookFile;

  constructor(
    readonly filePath: string,
    private readonly projectId: string,
  ) {
    this.file = new NotebookFile(filePath);
    this.saver = new Saver({
      delay: AUTOSAVE,
      write: () => this.write(),
      onState: (saveState, saveError) => this.set({ saveState, saveError, isDirty: this.saver.isDirty() }),
    });
  }

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  read = (): NotebookState => this.state;

  async open(): Promise<void> {
    try {
      this.show(await this.file.read(parseIpynb));
    } catch (error) {
      this.set({ ...START, failure: messageOf(error) });
    }
  }

  private show(document: IpynbDocument): void {
    const blank = document.cells.filter((cell) => cell.cell_type !== "code" && cell.source.trim() === "");
    this.set({
      ...START,
      document,
      selected: document.cells[0]?.key ?? null,
      editing: new Set(blank.map((cell) => cell.key)),
    });
  }

  /** Shows what another program has written, unless there is work in here: then the next save asks. */
  async follow(): Promise<void> {
    const isInUse = (): boolean => this.saver.isDirty() || this.isWorking;
    if (!(await this.file.notice()) || isInUse()) return;
    try {
      const document = await this.file.read(parseIpynb);
      if (isInUse()) this.file.hasOthersChanges = true;
      else this.show(document);
    } catch {
      // It may still be being written. What is shown stays, and the next save asks.
    }
  }

  get canRun(): boolean {
    return this.state.document === null || ipynbKernelLanguage(this.state.document) === "python";
  }

  select(key: string | null): void {
    if (key !== this.state.selected) this.set({ selected: key });
  }

  /** Selects a cell and takes the keyboard there. */
  private goTo(key: string | null): void {
    this.set({ selected: key, focus: key });
  }

  /** The cell that was wanted has the keyboard now. */
  focused(): void {
    this.set({ focus: null });
  }

  edit(key: string): void {
    this.set({ editing: new Set(this.state.editing).add(key) });
    this.goTo(key);
  }

  changeSource(key: string, source: string): void {
    this.change((cells) => changeCell(cells, key, { source }));
    if (!this.state.touched.has(key)) this.set({ touched: new Set(this.state.touched).add(key) });
  }

  insert(type: IpynbCellType, index: number): void {
    const cell = newIpynbCell(type);
    this.change((cells) => insertCell(cells, cell, index));
    if (type === "code") this.goTo(cell.key);
    else this.edit(cell.key);
  }

  insertBelowSelected(type: IpynbCellType): void {
    this.insert(type, indexOfCell(this.cells, this.state.selected) + 1);
  }

  delete(key: string): void {
    const index = indexOfCell(this.cells, key);
    const cell = this.cells[index];
    if (!cell) return;
    this.deleted = [...this.deleted, { cell, index }].slice(-MOST_DELETED);
    this.change((cells) => cells.toSpliced(index, 1));
    this.set({ deletions: this.deleted.length });
    this.goTo((this.cells[index] ?? this.cells[index - 1])?.key ?? null);
  }

  undoDelete(): void {
    const last = this.deleted.pop();
    if (!last) return;
    this.change((cells) => insertCell(cells, last.cell, last.index));
    this.set({ deletions: this.deleted.length });
    this.goTo(last.cell.key);
  }

  move(key: string, step: -1 | 1): void {
    this.change((cells) => moveCell(cells, key, step));
  }

  setType(key: string, type: IpynbCellType): void {
    this.change((cells) => cells.map((cell) => (cell.key === key ? withType(cell, type) : cell)));
    if (type !== "code") this.edit(key);
  }

  clearOutputs(): void {
    this.change((cells) => cells.map(withoutOutputs));
  }

  /** Runs or renders a cell and goes where the command says. */
  runFrom(key: string, command: CellCommand): void {
    const index = indexOfCell(this.cells, key);
    const cell = this.cells[index];
    if (!cell) return;
    if (cell.cell_type === "code") this.enqueue([key]);
    else {
      const editing = new Set(this.state.editing);
      editing.delete(key);
      this.set({ editing });
    }
    if (command === "insert") this.insert("code", index + 1);
    if (command === "next") this.goTo(this.cells[index + 1]?.key ?? key);
    if (command === "stay" && cell.cell_type !== "code") this.goTo(key);
  }

  runAll(): void {
    if (this.isWorking || !this.state.document) return;
    this.restart();
    this.set({ note: null });
    this.enqueue(this.cells.filter((cell) => cell.cell_type === "code").map((cell) => cell.key));
  }

  /** The next run starts without variables. A run that is under way ends by itself. */
  restart(): void {
    this.empty();
    this.isFresh = true;
    this.count = 0;
    this.set({ note: "Session restarted. The next cell you run starts with no variables defined." });
  }

  /** Stops the running cell and everything that waits. */
  async stop(): Promise<void> {
    this.empty();
    const answer = await bridge().pythonInterrupt?.(this.projectId, this.filePath);
    if (answer?.stillRunning) {
      this.set({ note: "Python is busy and goes on. Stop it again to end it; its variables are lost then." });
    }
  }

  /** The file is closed: its variables go. */
  close(): void {
    this.empty();
    void bridge().pythonEndSession?.(this.projectId, this.filePath);
  }

  /** Saves now. What goes wrong stands in the toolbar. */
  save(): void {
    this.saver.flush().catch(() => undefined);
  }

  dismissNote(): void {
    this.set({ note: null });
  }

  private get cells(): IpynbCell[] {
    return this.state.document?.cells ?? [];
  }

  private set(fields: Partial<NotebookState>): void {
    this.state = { ...this.state, ...fields };
    for (const listener of this.listeners) listener();
  }

  private change(work: (cells: IpynbCell[]) => IpynbCell[]): void {
    const { document } = this.state;
    if (!document) return;
    const cells = work(document.cells);
    if (cells === document.cells) return;
    this.saver.changed();
    this.set({ document: { ...document, cells }, isDirty: true });
  }

  private async write(): Promise<void> {
    const { document } = this.state;
    if (!document) return;
    if (this.file.hasOthersChanges) {
      const answer = await chooseAction(
        `Another program changed "${baseName(this.filePath)}" while you edited it. Which version stays?`,
        ["The file's", "Mine"],
      );
      if (answer === null) throw new Error("Another program changed the file.");
      if (answer === "The file's") {
        this.saver.reset();
        return this.open();
      }
    }
    await this.file.write(this.state.document ?? document);
  }

  private empty(): void {
    this.queue = [];
    this.set({ queued: new Set() });
  }

  private enqueue(keys: string[]): void {
    this.queue.push(...keys.filter((key) => !this.queue.includes(key)));
    this.set({ queued: new Set(this.queue) });
    void this.work();
  }

  private async work(): Promise<void> {
    if (this.isWorking) return;
    this.isWorking = true;
    try {
      for (let key = this.queue.shift(); key !== undefined; key = this.queue.shift()) {
        this.set({ queued: new Set(this.queue) });
        if (!(await this.runNotebookCell(key))) this.empty();
      }
    } finally {
      this.isWorking = false;
    }
  }

  /** Answers whether the cells behind it may go on. */
  private async runNotebookCell(key: string): Promise<boolean> {
    const cell = this.cells[indexOfCell(this.cells, key)];
    const execute = bridge().pythonExecute;
    if (cell?.cell_type !== "code" || !execute || !this.state.document) return true;
    if (!this.canRun) {
      const kernel = ipynbKernelName(this.state.document);
      this.set({ note: `This notebook's kernel is ${kernel}. Only Python cells run in this app.` });
      return false;
    }
    const show = (fields: Partial<IpynbCell>): void => this.change((cells) => changeCell(cells, key, fields));
    const { code, skipped, skippedCell } = stripIpythonMagics(cell.source);
    const leftOut = skipped.map((line) => `  ${line}`).join("\n");
    const first = skipped.length
      ? [
          stream(
            "stderr",
            `Not run here (IPython syntax — use the terminal for shell commands):\n${leftOut}\n`,
          ),
        ]
      : [];
    show({ outputs: first, execution_count: null });
    if (cell.source.trim() === "" || skippedCell) return true;

    this.set({ running: key });
    const session = this.isFresh ? "fresh" : "continue";
    this.isFresh = false;
    this.count += 1;
    const { count } = this;
    const result = await execute(
      this.projectId || "default-project",
      code,
      folderOf(this.filePath),
      "human",
      baseName(this.filePath),
      { session, sessionKey: this.filePath, displayLast: true },
    ).catch((error: unknown): PythonRunResult => ({ error: messageOf(error) || "Execution failed." }));
    show({ outputs: [...first, ...runResultToOutputs(result, count)], execution_count: count });
    this.set({ running: null, note: result.session_note ?? null });
    return !result.error;
  }
}
