/*
 * Builds one Python virtual environment per project and picks the interpreter that runs its code.
 * `ensure` starts a build, whose outcome goes through `finish` into the project's entry and on to
 * the listeners; `program` waits for that build and falls back to the system's Python when the
 * project has no interpreter of its own. Pip is added in the background afterwards, and `pip`
 * waits for it before running a command. Entries live in memory, so after a restart the
 * interpreter's file on disk tells what was built before.
 */
import { createHash } from "node:crypto";
import { existsSync } from "node:fs";
import { rm } from "node:fs/promises";
import path from "node:path";
import type { PythonEnvProgress, PythonEnvState } from "../../bridge/python";
import type { Home } from "../home";
import { run } from "../processes";
import { findProgram } from "../system/programs";

const PACKAGES = ["numpy", "scipy", "sympy", "matplotlib", "pandas"];

export const NO_PYTHON =
  "Python 3 is not installed. On Debian: apt install python3 python3-venv python3-numpy python3-scipy python3-sympy python3-matplotlib python3-pandas";

const NO_ENVIRONMENT =
  "The project's Python environment could not be made. On Debian: apt install python3-venv";

interface Environment extends PythonEnvState {
  /**
   * Set only while a build runs. Later calls to `ensure` join it, also those with `force`.
   */
  building: Promise<void> | null;
  /** Pip comes after everything else: it takes longest, and code runs without it. */
  installer: Promise<void> | null;
}

const isWindows = process.platform === "win32";

/**
 * One environment a project, made from the system's Python so that its scientific packages are there.
 * They are kept in the host's own folder: a project can be moved or synchronised without them.
 */
export class Environments {
  private readonly known = new Map<string, Environment>();
  /**
   * The search is shared as a promise, so callers that come at the same time test the interpreters
   * once.
   */
  private system: Promise<string | null> | null = null;
  private readonly listeners = new Set<(progress: PythonEnvProgress) => void>();

  constructor(private readonly home: Home) {}

  listen(listener: (progress: PythonEnvProgress) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  state(projectId: string): PythonEnvState {
    const { ready, installing, exhausted, missing, error } = this.of(projectId);
    return { ready, installing, exhausted, missing, error };
  }

  /** The program that runs a project's code, after a build that is under way; null without any Python. */
  async program(projectId: string): Promise<{ program: string; usingFallback: boolean } | null> {
    const environment = this.of(projectId);
    // `ensure` turns a build's failure into a `finish`, so the file on disk decides below, not an
    // exception.
    await environment.building;
    const own = this.programIn(projectId);
    if (existsSync(own)) return { program: own, usingFallback: false };
    const system = await this.systemPython();
    return system ? { program: system, usingFallback: true } : null;
  }

  ensure(projectId: string, force = false): Promise<void> {
    const environment = this.of(projectId);
    if (environment.building) return environment.building;
    // After a failure `ready` is false, so the next call tries again; `exhausted` is only
    // reported, not consulted here.
    if (environment.ready && !force) return Promise.resolve();
    environment.installing = true;
    // Nothing is awaited between the check of `building` and this assignment, so two calls cannot
    // both start a build.
    environment.building = this.build(projectId, force)
      .catch((error: unknown) => this.finish(projectId, { error: String(error), exhausted: true }))
      .finally(() => {
        environment.building = null;
        environment.installing = false;
      });
    return environment.building;
  }

  /** Adds or removes a package with the environment's own installer. */
  async pip(projectId: string, values: string[]): Promise<string | null> {
    const found = await this.program(projectId);
    if (!found || found.usingFallback) return "This project has no Python environment yet.";
    // After a restart there is no installer promise for an environment built earlier; the first
    // command then starts the check, and later ones reuse it.
    await (this.of(projectId).installer ??= addInstaller(found.program));
    const result = await run(
      found.program,
      ["-m", "pip", "--disable-pip-version-check", "--no-input", ...values],
      {
        timeout: 600_000,
      },
    );
    const name = values.at(-1) ?? "";
    // The phase stays "ready" after a failed command too: the package failed, while the
    // environment can still run code.
    this.report({
      projectId,
      phase: "ready",
      message: result.code === 0 ? `${name}: done` : `${name}: failed`,
    });
    return result.code === 0 ? null : (result.stderr || result.stdout).trim();
  }

  private async build(projectId: string, force: boolean): Promise<void> {
    const folder = this.folder(projectId);
    const program = this.programIn(projectId);
    const environment = this.of(projectId);
    if (force) {
      // An installer still at work would write into the folder while it is being deleted.
      await environment.installer;
      await rm(folder, { recursive: true, force: true });
    }
    // An interpreter that is already there is kept, and only its packages are looked up again.
    if (!existsSync(program)) {
      const system = await this.systemPython();
      if (!system) return this.finish(projectId, { error: NO_PYTHON, exhausted: true, missing: ["python3"] });
      this.report({ projectId, phase: "creating", message: "Making the project's Python environment …" });
      // `--system-site-packages` makes the system's numpy and the others importable without
      // installing them again; `--without-pip` leaves pip to `addInstaller`, which nobody has to
      // wait for before running code.
      const values = ["-m", "venv", "--system-site-packages", "--without-pip", folder];
      const { code } = await run(system, values, { timeout: 120_000 });
      if (code !== 0) return this.finish(projectId, { error: NO_ENVIRONMENT, exhausted: true });
    }
    const missing = await missingPackages(program);
    // Packages that were not found do not stop the environment from being ready; they are only
    // named in the report.
    this.finish(projectId, { ready: true, missing });
    environment.installer = addInstaller(program);
  }

  private finish(projectId: string, state: Partial<PythonEnvState>): void {
    // The defaults wipe what an earlier build left: `error: undefined` is copied by
    // `Object.assign` and clears an old message. With { ready: true, missing: ["scipy"] } the
    // report reads "Not installed: scipy" in phase "ready". An error goes before the list of
    // packages.
    const next = { ready: false, exhausted: false, missing: [], error: undefined, ...state };
    Object.assign(this.of(projectId), next, { installing: false });
    this.report({
      projectId,
      phase: next.ready ? "ready" : "failed",
      message:
        next.error ??
        (next.missing.length > 0 ? `Not installed: ${next.missing.join(", ")}` : "Python is ready."),
      failed: next.missing,
      retryable: !next.ready,
    });
  }

  private report(progress: PythonEnvProgress): void {
    for (const listener of this.listeners) listener(progress);
  }

  /**
   * Makes the entry on first use. Its `missing` stays empty until a build has looked the packages
   * up.
   */
  private of(projectId: string): Environment {
    let environment = this.known.get(projectId);
    if (!environment) {
      environment = {
        ready: existsSync(this.programIn(projectId)),
        installing: false,
        exhausted: false,
        missing: [],
        building: null,
        installer: null,
      };
      this.known.set(projectId, environment);
    }
    return environment;
  }

  /** Several Pythons may be installed; the one with the scientific packages is the one to build on. */
  private systemPython(): Promise<string | null> {
    this.system ??= (async () => {
      // On Windows the first candidate is an empty string, which the filter drops; a path found
      // twice is kept once.
      const found = [isWindows ? "" : "/usr/bin/python3", findProgram(["python3", "python"]) ?? ""].filter(
        (program, index, all) => program !== "" && existsSync(program) && all.indexOf(program) === index,
      );
      // A Python that fails the check counts as lacking all packages, so it loses to one that has
      // some. This await also lets `??=` store the promise before the reset below can run.
      const counts = await Promise.all(
        found.map(async (program) => ({ program, missing: (await missingPackages(program)).length })),
      );
      // The sort is stable, so on equal counts the earlier candidate wins.
      const best = counts.toSorted((a, b) => a.missing - b.missing)[0]?.program ?? null;
      // It may be installed while the host runs.
      if (best === null) this.system = null;
      return best;
    })();
    return this.system;
  }

  private folder(projectId: string): string {
    // The hash gives a folder name of fixed length whatever characters the id has. It must stay
    // the same for an id, or environments already on disk are no longer found.
    const name = createHash("sha256").update(projectId).digest("hex").slice(0, 16);
    return this.home.path("python", name);
  }

  private programIn(projectId: string): string {
    return path.join(this.folder(projectId), ...(isWindows ? ["Scripts", "python.exe"] : ["bin", "python"]));
  }
}

async function missingPackages(program: string): Promise<string[]> {
  // `find_spec` looks a package up without importing it, which would be much slower.
  const code = `import importlib.util as u; print(" ".join(n for n in "${PACKAGES.join(" ")}".split() if u.find_spec(n) is None))`;
  const result = await run(program, ["-c", code], { timeout: 20_000 });
  // When all are there the output is a bare line end, which splits into empty strings; the filter
  // turns those into an empty list.
  return result.code === 0 ? result.stdout.split(/\s+/).filter(Boolean) : PACKAGES;
}

/** Where it cannot be added, an installation says so by itself. */
async function addInstaller(program: string): Promise<void> {
  const { code } = await run(program, ["-m", "pip", "--version"], { timeout: 60_000 });
  if (code !== 0) await run(program, ["-m", "ensurepip", "--default-pip"], { timeout: 120_000 });
}
