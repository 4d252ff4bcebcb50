import { stat } from "node:fs/promises";
import { homedir } from "node:os";
import path from "node:path";
import type { PythonRunOptions, PythonRunResult } from "../../bridge/python";
import type { Home } from "../home";
import { Environments, NO_PYTHON } from "./environments";
import { Interpreter, type InterpreterAnswer } from "./interpreter";

export interface PythonRun {
  projectId: string;
  /** The project folder; what a relative `workDir` starts from. */
  projectFolder: string | null;
  code: string;
  workDir?: string;
  fileName?: string;
  options?: PythonRunOptions;
  /** Stops the run. */
  signal?: AbortSignal;
  /** What the program prints, as it comes. */
  onText?(text: string): void;
  /** Added to the environment of a run that stands alone; undefined takes a variable out of it. */
  environment?: NodeJS.ProcessEnv;
}

interface Session {
  interpreter: Interpreter;
  workDir: string;
  /** Runs of one session follow each other. */
  last: Promise<unknown>;
}

const environments = new WeakMap<Home, Environments>();

export function environmentsOf(home: Home): Environments {
  let made = environments.get(home);
  if (!made) {
    made = new Environments(home);
    environments.set(home, made);
  }
  return made;
}

/** A run from the moment it is asked for, also while it still waits for its environment or its session. */
interface ActiveRun {
  projectId: string;
  /** By which it can be stopped: its session's key and its file's name. */
  names: (string | undefined)[];
  isStopped: boolean;
  interpreter: Interpreter | null;
  /** Its Python has variables of earlier runs, which end with it. */
  hasSession: boolean;
}

const STOPPED = "The run was stopped.";

/** Runs a window's Python code: live sessions beside runs that stand alone. Everything ends with `end`. */
export class PythonRunner {
  private readonly sessions = new Map<string, Session>();
  private readonly active = new Set<ActiveRun>();

  constructor(private readonly home: Home) {}

  async run(request: PythonRun): Promise<PythonRunResult> {
    const { projectId, fileName, options, signal } = request;
    const active: ActiveRun = {
      projectId,
      names: [fileName, options?.sessionKey],
      isStopped: false,
      interpreter: null,
      hasSession: options !== undefined,
    };
    const stop = (): void => void this.stop(active);
    this.active.add(active);
    signal?.addEventListener("abort", stop, { once: true });
    if (signal?.aborted) stop();
    try {
      return await this.runActive(request, active);
    } finally {
      signal?.removeEventListener("abort", stop);
      this.active.delete(active);
    }
  }

  /**
   * Stops the run of a session, or the runs that go by this file name. What does not react is ended, a
   * session only when it is stopped for the second time.
   */
  async interrupt(projectId: string, name: string): Promise<{ stopped: number; stillRunning: number }> {
    const meant = [...this.active].filter((run) => run.projectId === projectId && run.names.includes(name));
    const answers = await Promise.all(meant.map((run) => this.stop(run)));
    const stillRunning = answers.filter((hasStopped) => !hasStopped).length;
    return { stopped: meant.length - stillRunning, stillRunning };
  }

  private async stop(run: ActiveRun): Promise<boolean> {
    const isFirst = !run.isStopped;
    run.isStopped = true;
    if (!run.interpreter) return true;
    if ((isFirst || !run.hasSession) && (await run.interpreter.interrupt())) return true;
    if (isFirst && run.hasSession) return false;
    await run.interpreter.end();
    return true;
  }

  async endSession(projectId: string, sessionKey: string): Promise<void> {
    const key = sessionName(projectId, sessionKey);
    const session = this.sessions.get(key);
    this.sessions.delete(key);
    await session?.interpreter.end();
  }

  async end(): Promise<void> {
    const all = [
      ...[...this.active].map((run) => run.interpreter),
      ...[...this.sessions.values()].map((session) => session.interpreter),
    ];
    this.sessions.clear();
    await Promise.all(all.map(async (interpreter) => interpreter?.end()));
  }

  private async runActive(request: PythonRun, active: ActiveRun): Promise<PythonRunResult> {
    const found = await environmentsOf(this.home).program(request.projectId);
    if (!found) return failure("PythonMissing", NO_PYTHON);
    const workDir = path.resolve(request.projectFolder ?? homedir(), request.workDir || ".");
    if (!(await stat(workDir).catch(() => null))?.isDirectory()) {
      return failure("FolderMissing", `The folder ${workDir} is not there any more.`);
    }
    const { missing, made, ...result } = request.options?.session
      ? await this.runInSession(found.program, workDir, request, request.options, active)
      : await this.runAlone(found.program, workDir, request, active);
    return {
      ...result,
      ...madeInProject(made, request.projectFolder),
      ...(found.usingFallback ? { usingFallback: true } : {}),
      ...(missing ? { session_note: howToInstall(missing, found) } : {}),
    };
  }

  private async runAlone(
    program: string,
    workDir: string,
    request: PythonRun,
    active: ActiveRun,
  ): Promise<InterpreterAnswer> {
    const interpreter = new Interpreter(program, workDir, request.environment);
    try {
      return await this.start(interpreter, request, active);
    } finally {
      await interpreter.end();
    }
  }

  private async runInSession(
    program: string,
    workDir: string,
    request: PythonRun,
    options: PythonRunOptions,
    active: ActiveRun,
  ): Promise<InterpreterAnswer> {
    const key = sessionName(request.projectId, options.sessionKey);
    await this.sessions.get(key)?.last;
    let session = this.sessions.get(key);
    const isLost = session !== undefined && !session.interpreter.isAlive;
    if (session && (options.session === "fresh" || isLost || session.workDir !== workDir)) {
      await session.interpreter.end();
      session = undefined;
    }
    if (!session) {
      session = { interpreter: new Interpreter(program, workDir), workDir, last: Promise.resolve() };
      this.sessions.set(key, session);
    }
    const running = this.start(session.interpreter, request, active);
    session.last = running;
    const result = await running;
    const wasLost = isLost && options.session === "continue";
    return wasLost && !result.missing
      ? { session_note: "Python had ended, so this run started without the earlier variables.", ...result }
      : result;
  }

  private start(interpreter: Interpreter, request: PythonRun, active: ActiveRun): Promise<InterpreterAnswer> {
    if (active.isStopped) return Promise.resolve(failure("KeyboardInterrupt", STOPPED));
    active.interpreter = interpreter;
    const { code, fileName = "program.py", options, onText } = request;
    const file = options?.sessionKey;
    // Files go by their path. What they import may lie beside them, not in the folder that they run in.
    const fileFolder = file && path.isAbsolute(file) ? path.dirname(file) : undefined;
    return interpreter.run({ code, fileName, fileFolder, displayLast: options?.displayLast }, onText);
  }
}

function sessionName(projectId: string, key: string): string {
  return `${projectId}\n${key}`;
}

/** What the assistant's cards show of a run: pages and films, by their paths in the project. */
function madeInProject(files: string[] = [], folder: string | null): PythonRunResult {
  if (!folder) return {};
  const inside = files.map((file) => path.relative(folder, file)).filter((file) => !file.startsWith(".."));
  const pages = inside.filter((file) => file.endsWith(".html"));
  const films = inside.filter((file) => !file.endsWith(".html"));
  return {
    ...(pages.length > 0 ? { html_plots_saved: pages } : {}),
    ...(films.length > 0 ? { animations_saved: films } : {}),
  };
}

function failure(type: string, message: string): PythonRunResult {
  return {
    success: false,
    stdout: "",
    stderr: "",
    plots: [],
    error: { type, message, traceback: message, user_traceback: message },
  };
}

function howToInstall(module: string, found: { program: string; usingFallback: boolean }): string {
  const name = module.split(".")[0] ?? module;
  return found.usingFallback
    ? `"${name}" is not installed. On Debian, its package is usually called python3-${name.toLowerCase()}.`
    : `"${name}" is not installed in this project. Install it in a terminal: "${found.program}" -m pip install ${name}`;
}
