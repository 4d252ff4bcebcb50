/*
 * Checks and formats Python text on one worker thread, which the first request starts. `ask` turns
 * away texts that are too long and shapes the answer; `send` numbers each request and keeps its
 * callback in `waiting`, where the worker's message finds it by that number. A timeout or a thread
 * error goes to `end`, which answers everything that waits and lets the next request start a new
 * thread.
 */
import path from "node:path";
import { Worker } from "node:worker_threads";
import type { PythonBridge, RuffFinding, RuffPosition } from "../../bridge/python";
import { applicationRoot } from "../root";

type RuffAnswer = Awaited<ReturnType<PythonBridge["pythonRuff"]>>;

interface WorkerAnswer {
  id: number;
  findings?: WorkerFinding[];
  text?: string;
  error?: string;
}

interface WorkerFinding {
  code: string | null;
  message: string;
  start_location: RuffPosition;
  end_location: RuffPosition;
  fix: {
    message: string | null;
    edits: { location: RuffPosition; end_location: RuffPosition; content: string | null }[];
  } | null;
}

/** In characters. Longer texts take seconds. */
const LARGEST = 2_000_000;
/**
 * In milliseconds from sending, so time spent behind other texts counts too.
 */
const PATIENCE = 20_000;

/** Ruff itself does not tell which fixes keep what a program does. These do. */
const SAFE_FIXES = new Set(["F401", "F541", "E703", "E713", "E714"]);

/** Works on a thread of its own, so that a long text does not hold up the host. */
class Ruff {
  private worker: Worker | null = null;
  /**
   * Goes on across threads, so a number is not used twice.
   */
  private count = 0;
  private readonly waiting = new Map<number, (answer: Omit<WorkerAnswer, "id">) => void>();

  async ask(mode: "check" | "format", source: string): Promise<RuffAnswer> {
    if (source.length > LARGEST) {
      return { available: true, success: false, tooLarge: true, error: "the file is too large" };
    }
    const { findings, text, error } = await this.send(mode, source);
    if (error !== undefined) return { available: true, success: false, error };
    return { available: true, success: true, text, diagnostics: findings?.map(findingOf) };
  }

  private send(mode: string, source: string): Promise<Omit<WorkerAnswer, "id">> {
    const worker = (this.worker ??= this.start());
    const id = (this.count += 1);
    return new Promise((resolve) => {
      // The thread cannot be interrupted within a text, so a timeout ends it together with all
      // requests that wait on it.
      const timer = setTimeout(() => this.end(worker, "ruff took too long"), PATIENCE);
      this.waiting.set(id, (answer) => {
        clearTimeout(timer);
        resolve(answer);
      });
      worker.postMessage({ id, mode, source });
    });
  }

  private start(): Worker {
    const worker = new Worker(path.join(applicationRoot, "host", "python", "ruffWorker.mjs"));
    // An idle thread does not keep the process from exiting.
    worker.unref();
    worker.on("message", ({ id, ...answer }: WorkerAnswer) => {
      this.waiting.get(id)?.(answer);
      this.waiting.delete(id);
    });
    worker.on("error", (error) => this.end(worker, error.message));
    return worker;
  }

  /** What waits is answered; the next text gets a new thread. */
  private end(worker: Worker, error: string): void {
    // An event from a thread that was already replaced must not end the requests of its successor.
    if (this.worker !== worker) return;
    this.worker = null;
    void worker.terminate();
    for (const answer of this.waiting.values()) answer({ error });
    this.waiting.clear();
  }
}

/**
 * A finding without a code gets "unsafe" for its fix, and an edit with null content becomes one
 * with empty text, a deletion.
 */
function findingOf({ code, message, start_location, end_location, fix }: WorkerFinding): RuffFinding {
  return {
    code,
    message,
    location: start_location,
    end_location,
    fix: fix && {
      applicability: SAFE_FIXES.has(code ?? "") ? "safe" : "unsafe",
      message: fix.message ?? undefined,
      edits: fix.edits.map((edit) => ({ ...edit, content: edit.content ?? "" })),
    },
  };
}

export const ruff = new Ruff();
