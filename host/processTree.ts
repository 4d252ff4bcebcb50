import { readdir, readFile } from "node:fs/promises";
import { run } from "./processes";

interface Process {
  pid: number;
  parent: number;
  /** The process that leads its terminal. */
  session: number;
}

/** A process with everything that was started by it or in its session, whatever groups they made. */
async function processesOf(root: number): Promise<number[]> {
  const all = process.platform === "linux" ? await linuxProcesses() : await listedProcesses();
  const found = new Set([root]);
  for (let size = 0; size !== found.size;) {
    size = found.size;
    for (const { pid, parent, session } of all) {
      if (session === root || found.has(parent)) found.add(pid);
    }
  }
  return [...found];
}

async function linuxProcesses(): Promise<Process[]> {
  const names = (await readdir("/proc")).filter((name) => /^\d+$/.test(name));
  const stats = await Promise.all(
    names.map((name) => readFile(`/proc/${name}/stat`, "utf8").catch(() => "")),
  );
  return stats.filter(Boolean).map((stat) => {
    // The program's name stands in brackets and may hold anything.
    const [, parent, , session] = stat.slice(stat.lastIndexOf(")") + 2).split(" ");
    return { pid: Number.parseInt(stat, 10), parent: Number(parent), session: Number(session) };
  });
}

async function listedProcesses(): Promise<Process[]> {
  const { stdout } = await run("ps", ["-axo", "pid=,ppid=,sess="], { timeout: 2000 });
  return stdout.split("\n").flatMap((line) => {
    const [pid, parent, session] = line.trim().split(/\s+/).map(Number);
    return pid && parent !== undefined ? [{ pid, parent, session: session || 0 }] : [];
  });
}

/** Ends a process with everything that it has started. */
export async function endTree(root: number): Promise<void> {
  signal(await processesOf(root), "SIGKILL");
}

/** How long a program may tidy up after its terminal has closed: a shell that starts may hold locks. */
const PATIENCE = 1500;

/** Asks everything in a terminal to end, and ends what does not. */
export async function endTerminal(shell: number): Promise<void> {
  const first = await processesOf(shell);
  signal(first, "SIGHUP");
  const deadline = Date.now() + PATIENCE;
  while (first.some(isThere) && Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  signal(new Set([...first, ...(await processesOf(shell))]), "SIGKILL");
}

function isThere(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

function signal(pids: Iterable<number>, name: NodeJS.Signals): void {
  for (const pid of pids) {
    try {
      process.kill(pid, name);
    } catch {
      // It has ended by itself.
    }
  }
}
