import { baseName } from "../../../bridge/rules/paths";
import { messageOf } from "../../shared/bridge/bridge";
import { chooseAction } from "../../shared/dialogs";
import { Saver, type SaveState } from "../../shared/unsaved";
import { CellRuns } from "./cellRuns";
import { changeCell, indexOfCell, insertCell, moveCell, withoutOutputs, withType } from "./cells";
import {
  ipynbKernelLanguage,
  ipynbKernelName,
  newIpynbCell,
  type IpynbCell,
  type IpynbCellType,
  type IpynbDocument,
} from "./ipynb";
import { NotebookFile } from "./notebookFile";

const AUTOSAVE = 1500;
const MOST_DELETED = 20;

/** On its frame, a cell takes single keys as commands. */
export type FocusPlace = "editor" | "frame";

export interface NotebookState {
  /** Null while the file is being read and after a failure. */
  document: IpynbDocument | null;
  failure: string | null;
  selected: string | null;
  /** The cell to which the keyboard shall go, and where in it. */
  focus: string | null;
  focusPlace: FocusPlace;
  /** Cells whose editors have a history, so that they are kept while they are out of view. */
  touched: ReadonlySet<string>;
  /** Markdown and raw cells that are shown as editors. */
  editing: ReadonlySet<string>;
  running: string | null;
  /** The end of what the running cell has printed so far. */
  printed: string;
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
  focusPlace: "editor",
  touched: new Set(),
  editing: new Set(),
  running: null,
  printed: "",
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
  private deleted: { cell: IpynbCell; index: number }[] = [];
  readonly saver: Saver;
  private readonly file: NotebookFile;
  private readonly runs: CellRuns;

  constructor(filePath: string, projectId: string) {
    this.file = new NotebookFile(filePath);
    this.runs = new CellRuns(filePath, projectId, {
      path: () => this.file.path,
      cell: (key) => this.cells[indexOfCell(this.cells, key)],
      show: (key, fields) => this.change((cells) => changeCell(cells, key, fields)),
      onState: (state) => this.set(state),
    });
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
      this.show(await this.file.read());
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
    const isInUse = (): boolean => this.saver.isDirty() || this.runs.isWorking;
    if (!(await this.file.notice()) || isInUse()) return;
    try {
      const document = await this.file.read();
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
  private goTo(key: string | null, focusPlace: FocusPlace = "editor"): void {
    this.set({ selected: key, focus: key, focusPlace });
  }

  /** Beyond the first and the last cell nothing happens. */
  goToIndex(index: number): void {
    const cell = this.cells[index];
    if (cell) this.goTo(cell.key, "frame");
  }

  /** The cell that was wanted has the keyboard now. */
  focused(): void {
    this.set({ focus: null });
  }

  edit(key: string, place?: FocusPlace): void {
    this.set({ editing: new Set(this.state.editing).add(key) });
    this.goTo(key, place);
  }

  changeSource(key: string, source: string): void {
    this.change((cells) => changeCell(cells, key, { source }));
    if (!this.state.touched.has(key)) this.set({ touched: new Set(this.state.touched).add(key) });
  }

  insert(type: IpynbCellType, index: number, place?: FocusPlace): void {
    const cell = newIpynbCell(type);
    this.change((cells) => insertCell(cells, cell, index));
    if (type === "code") this.goTo(cell.key, place);
    else this.edit(cell.key, place);
  }

  insertBelowSelected(type: IpynbCellType): void {
    this.insert(type, indexOfCell(this.cells, this.state.selected) + 1);
  }

  delete(key: string, place?: FocusPlace): void {
    const index = indexOfCell(this.cells, key);
    const cell = this.cells[index];
    if (!cell) return;
    this.deleted = [...this.deleted, { cell, index }].slice(-MOST_DELETED);
    this.change((cells) => cells.toSpliced(index, 1));
    this.set({ deletions: this.deleted.length });
    this.goTo((this.cells[index] ?? this.cells[index - 1])?.key ?? null, place);
  }

  undoDelete(place?: FocusPlace): void {
    const last = this.deleted.pop();
    if (!last) return;
    this.change((cells) => insertCell(cells, last.cell, last.index));
    this.set({ deletions: this.deleted.length });
    this.goTo(last.cell.key, place);
  }

  move(key: string, step: -1 | 1): void {
    this.change((cells) => moveCell(cells, key, step));
  }

  setType(key: string, type: IpynbCellType, place?: FocusPlace): void {
    this.change((cells) => cells.map((cell) => (cell.key === key ? withType(cell, type) : cell)));
    if (type !== "code") this.edit(key, place);
  }

  clearOutputs(): void {
    this.change((cells) => cells.map(withoutOutputs));
  }

  /** Runs or renders a cell and goes where the command says. */
  runFrom(key: string, command: CellCommand): void {
    const index = indexOfCell(this.cells, key);
    const cell = this.cells[index];
    if (!cell) return;
    if (cell.cell_type === "code") this.runCode(key);
    else {
      const editing = new Set(this.state.editing);
      editing.delete(key);
      this.set({ editing });
    }
    if (command === "insert") this.insert("code", index + 1);
    if (command === "next") this.goTo(this.cells[index + 1]?.key ?? key);
    if (command === "stay" && cell.cell_type !== "code") this.goTo(key);
  }

  private runCode(key: string): void {
    if (this.canRun || !this.state.document) return this.runs.enqueue([key]);
    const kernel = ipynbKernelName(this.state.document);
    this.set({ note: `This notebook's kernel is ${kernel}. Only Python cells run in this app.` });
  }

  runAll(): void {
    if (this.runs.isWorking || !this.state.document) return;
    this.restart();
    this.set({ note: null });
    this.runs.enqueue(this.cells.filter((cell) => cell.cell_type === "code").map((cell) => cell.key));
  }

  /** The next run starts without variables. A run that is under way ends by itself. */
  restart(): void {
    this.runs.restart();
    this.set({ note: "Session restarted. The next cell you run starts with no variables defined." });
  }

  stop(): void {
    void this.runs.stop();
  }

  /** The file has another path now. Its variables stay, and a run goes on. */
  moveTo(path: string): void {
    this.file.path = path;
  }

  /** The file is closed: its variables go. */
  close(): void {
    this.runs.end();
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
        `Another program changed "${baseName(this.file.path)}" while you edited it. Which version stays?`,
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
}
