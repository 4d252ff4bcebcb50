import { stat } from "node:fs/promises";
import { homedir } from "node:os";
import path from "node:path";
import type { PythonRunOptions, PythonRunResult } from "../../bridge/python";
import type { Home } from "../home";
import { Environments, NO_PYTHON } from "./environments";
import { Interpreter } from "./interpreter";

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

/** Runs a window's Python code: live sessions beside runs that stand alone. Everything ends with `end`. */
export class PythonRunner {
  private readonly sessions = new Map<string, Session>();
  private readonly single = new Map<Interpreter, string>();

  constructor(private readonly home: Home) {}

  async run(request: PythonRun): Promise<PythonRunResult> {
    const found = await environmentsOf(this.home).program(request.projectId);
    if (!found) return failure("PythonMissing", NO_PYTHON);
    const workDir = path.resolve(request.projectFolder ?? homedir(), request.workDir || ".");
    if (!(await stat(workDir).catch(() => null))?.isDirectory()) {
      return failure("FolderMissing", `The folder ${workDir} is not there any more.`);
    }
    const { missing, ...result } = request.options
      ? await this.runInSession(found.program, workDir, request, request.options)
      : await this.runAlone(found.program, workDir, request);
    return {
      ...result,
      ...(found.usingFallback ? { usingFallback: true } : {}),
      ...(missing ? { session_note: howToInstall(missing, found) } : {}),
    };
  }

  /** Stops the run of a session, or the single runs that go by this file name. Answers how many. */
  async interrupt(projectId: string, name: string): Promise<number> {
    const session = this.sessions.get(sessionName(projectId, name));
    const running = [...this.single]
      .filter(([, fileName]) => fileName === name)
      .map(([interpreter]) => interpreter);
    if (session?.interpreter.isRunning) running.push(session.interpreter);
    await Promise.all(running.map((interpreter) => interpreter.interrupt()));
    return running.length;
  }

  async endSession(projectId: string, sessionKey: string): Promise<void> {
    const key = sessionName(projectId, sessionKey);
    const session = this.sessions.get(key);
    this.sessions.delete(key);
    await session?.interpreter.end();
  }

  async end(): Promise<void> {
    const all = [...this.single.keys(), ...[...this.sessions.values()].map((session) => session.interpreter)];
    this.sessions.clear();
    await Promise.all(all.map((interpreter) => interpreter.end()));
  }

  private async runAlone(
    program: string,
    workDir: string,
    request: PythonRun,
  ): ReturnType<Interpreter["run"]> {
    const interpreter = new Interpreter(program, workDir, request.onText);
    const name = request.fileName ?? "program.py";
    this.single.set(interpreter, name);
    const stop = (): void => void interpreter.interrupt();
    request.signal?.addEventListener("abort", stop, { once: true });
    try {
      const running = interpreter.run({ code: request.code, fileName: name });
      if (request.signal?.aborted) stop();
      return await running;
    } finally {
      request.signal?.removeEventListener("abort", stop);
      this.single.delete(interpreter);
      await interpreter.end();
    }
  }

  private async runInSession(
    program: string,
    workDir: string,
    request: PythonRun,
    options: PythonRunOptions,
  ): Promise<Awaited<ReturnType<Interpreter["run"]>>> {
    const key = sessionName(request.projectId, options.sessionKey);
    const before = this.sessions.get(key);
    await before?.last;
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
    const running = session.interpreter.run({
      code: request.code,
      fileName: request.fileName ?? "program.py",
      displayLast: options.displayLast,
    });
    session.last = running;
    const result = await running;
    const wasLost = isLost && options.session === "continue";
    return wasLost && !result.missing
      ? { session_note: "Python had ended, so this run started without the earlier variables.", ...result }
      : result;
  }
}

function sessionName(projectId: string, key: string): string {
  return `${projectId}\n${key}`;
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
  const name = module.split(".")[0];
  return found.usingFallback
    ? `"${name}" is not installed. On Debian, its package is usually called python3-${name}.`
    : `"${name}" is not installed in this project. Install it in a terminal: "${found.program}" -m pip install ${name}`;
}
