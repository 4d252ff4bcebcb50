import { spawn, type ChildProcess } from "node:child_process";
import { randomUUID } from "node:crypto";
import path from "node:path";
import { createInterface } from "node:readline";
import type { Readable, Writable } from "node:stream";
import type { MimeBundle, PythonError, PythonRunResult } from "../../bridge/python";
import { endGroup } from "../processes";
import { endTree } from "../processTree";
import { applicationRoot } from "../root";
import { Output } from "./output";

const folder = path.join(applicationRoot, "host", "python");

/** How long an interrupted program may take to end by itself. */
const PATIENCE = 2000;
/** How long to wait for a stream that the program itself has closed. */
const LAST_OUTPUT = 400;

export interface InterpreterRequest {
  code: string;
  fileName: string;
  /** Where the file lies that the code is from. */
  fileFolder?: string;
  displayLast?: boolean;
}

interface DriverAnswer {
  error?: PythonError & { missing: string | null };
  display?: MimeBundle;
  displays: MimeBundle[];
  plots: string[];
  executionTime: number;
  made: string[];
}

export interface InterpreterAnswer extends PythonRunResult {
  /** The module that was not found. */
  missing?: string;
  /** Pages and films that the program has written. */
  made?: string[];
}

/** One live Python process with its variables. */
export class Interpreter {
  private readonly child: ChildProcess;
  private readonly stdout = new Output();
  private readonly stderr = new Output();
  private settle: ((answer: DriverAnswer | null) => void) | null = null;
  private wasStopped = false;
  private readonly ended: Promise<void>;
  isAlive = true;
  /** How the process ended, for the message. */
  private ending = "";

  constructor(program: string, workDir: string, environment: NodeJS.ProcessEnv = {}) {
    this.child = spawn(program, [path.join(folder, "driver.py")], {
      cwd: workDir,
      detached: true,
      stdio: ["ignore", "pipe", "pipe", "pipe", "pipe"],
      env: {
        ...process.env,
        ...environment,
        PYTHONPATH: [path.join(folder, "modules"), environment.PYTHONPATH, process.env.PYTHONPATH]
          .filter(Boolean)
          .join(path.delimiter),
        PYTHONIOENCODING: "utf-8",
        PYTHONDONTWRITEBYTECODE: "1",
        MPLBACKEND: "module://quillmar_figures",
      },
    });
    this.child.stdout?.on("data", (bytes: Buffer) => this.stdout.add(bytes));
    this.child.stderr?.on("data", (bytes: Buffer) => this.stderr.add(bytes));
    createInterface({ input: this.child.stdio[4] as Readable }).on("line", (line) => {
      const answer = answerIn(line);
      if (answer) this.settle?.(answer);
    });
    (this.child.stdio[3] as Writable).on("error", () => undefined);
    this.ended = new Promise((resolve) => {
      const finish = (ending: string): void => {
        this.isAlive = false;
        this.ending = ending;
        this.settle?.(null);
        resolve();
      };
      this.child.once("error", (error) => finish(`Python could not be started: ${error.message}`));
      this.child.once("exit", (code, signal) =>
        finish(
          signal === "SIGKILL"
            ? "Python was ended by the system. It may have run out of memory."
            : `Python ended unexpectedly (${signal ?? `exit code ${code}`}).`,
        ),
      );
    });
  }

  async run(request: InterpreterRequest, onText?: (text: string) => void): Promise<InterpreterAnswer> {
    const mark = `\u2063${randomUUID()}\u2063`;
    const started = Date.now();
    this.wasStopped = false;
    const printed = Promise.all([this.stdout.begin(mark, onText), this.stderr.begin(mark, onText)]);
    const answer = await new Promise<DriverAnswer | null>((resolve) => {
      this.settle = resolve;
      if (!this.isAlive) return resolve(null);
      (this.child.stdio[3] as Writable).write(`${JSON.stringify({ ...request, mark })}\n`);
    });
    this.settle = null;
    await Promise.race([printed, new Promise((resolve) => setTimeout(resolve, LAST_OUTPUT))]);
    const streams = { stdout: this.stdout.text(), stderr: this.stderr.text() };
    if (!answer) {
      const message = this.wasStopped ? "The run was stopped." : this.ending;
      return {
        success: false,
        ...streams,
        plots: [],
        executionTime: Date.now() - started,
        error: {
          type: this.wasStopped ? "KeyboardInterrupt" : "ProcessEnded",
          message,
          traceback: message,
          user_traceback: message,
        },
      };
    }
    const { error, ...rest } = answer;
    if (!error) return { success: true, ...streams, ...rest };
    const { missing, ...known } = error;
    return { success: false, ...streams, ...rest, error: known, missing: missing ?? undefined };
  }

  /** Asks the run that is under way to stop, and answers whether it did within a moment. */
  async interrupt(): Promise<boolean> {
    const run = this.settle;
    // The next run may begin at any moment, and is not meant.
    const isGoing = (): boolean => run !== null && run === this.settle && this.isAlive;
    if (!isGoing()) return true;
    this.wasStopped = true;
    const deadline = Date.now() + PATIENCE;
    endGroup(this.child.pid, "SIGINT");
    while (isGoing() && Date.now() < deadline) {
      await new Promise((resolve) => setTimeout(resolve, 100));
      // Again and again: a signal that arrives before the program's first line is lost.
      if (isGoing()) this.child.kill("SIGINT");
    }
    return !isGoing();
  }

  /** Ends the process with everything that it has started. */
  async end(): Promise<void> {
    if (this.isAlive && this.child.pid !== undefined) await endTree(this.child.pid);
    endGroup(this.child.pid);
    await this.ended;
  }
}

/** A program can write to any descriptor, also to the driver's. */
function answerIn(line: string): DriverAnswer | null {
  try {
    return JSON.parse(line) as DriverAnswer;
  } catch {
    return null;
  }
}
