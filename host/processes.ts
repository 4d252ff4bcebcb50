import { spawn } from "node:child_process";

export interface RunOptions {
  cwd?: string;
  env?: NodeJS.ProcessEnv;
  input?: string;
  /** In milliseconds. */
  timeout?: number;
  /** The most characters kept of each stream. */
  most?: number;
  signal?: AbortSignal;
}

export interface RunAnswer {
  /** Null when the program was ended or could not start. */
  code: number | null;
  stdout: string;
  stderr: string;
  /** It was ended because it took too long. */
  timedOut: boolean;
}

/** What still runs when the host ends is ended with it. */
const running = new Set<number>();
process.once("exit", () => {
  for (const pid of running) endGroup(pid);
});

/**
 * Runs a program with a list of arguments, never through a shell, and ends it with everything that it
 * started when its time is up or it is called off.
 */
export function run(program: string, values: string[], options: RunOptions = {}): Promise<RunAnswer> {
  const most = options.most ?? 4 << 20;
  return new Promise((resolve) => {
    const child = spawn(program, values, {
      cwd: options.cwd,
      env: options.env,
      detached: process.platform !== "win32",
      stdio: [options.input === undefined ? "ignore" : "pipe", "pipe", "pipe"],
    });
    const { pid } = child;
    if (pid !== undefined) running.add(pid);
    let stdout = "";
    let stderr = "";
    let timedOut = false;
    const end = (): void => endGroup(pid);
    const timer = options.timeout
      ? setTimeout(() => {
          timedOut = true;
          end();
        }, options.timeout)
      : null;
    options.signal?.addEventListener("abort", end, { once: true });
    const finish = (code: number | null): void => {
      if (timer) clearTimeout(timer);
      options.signal?.removeEventListener("abort", end);
      if (pid !== undefined) running.delete(pid);
      resolve({ code, stdout, stderr, timedOut });
    };
    child.stdout?.setEncoding("utf8").on("data", (text: string) => {
      if (stdout.length < most) stdout += text.slice(0, most - stdout.length);
    });
    child.stderr?.setEncoding("utf8").on("data", (text: string) => {
      if (stderr.length < most) stderr += text.slice(0, most - stderr.length);
    });
    child.once("error", (error) => {
      stderr ||= error.message;
      finish(null);
    });
    child.once("close", finish);
    child.stdin?.on("error", () => undefined);
    child.stdin?.end(options.input);
    if (options.signal?.aborted) end();
  });
}

/** Ends a detached program together with its children. */
export function endGroup(pid: number | undefined, signal: NodeJS.Signals = "SIGKILL"): void {
  if (pid === undefined) return;
  try {
    process.kill(process.platform === "win32" ? pid : -pid, signal);
  } catch {
    // It has ended by itself.
  }
}
