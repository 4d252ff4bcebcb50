/*
 * Connects a window to Python: runs go to the window's own `PythonRunner`, environment calls to
 * the `Environments` of its home, and checks to the one shared `ruff`. Progress and printed text
 * reach the window as events beside the answers, and leaving the window ends both its subscription
 * and its runner.
 */
import { mkdir } from "node:fs/promises";
import path from "node:path";
import type { PythonBridge } from "../../bridge/python";
import type { Family, Page } from "../family";
import { writeWhole } from "../files/writeWhole";
import { LiveOutput } from "./liveOutput";
import { ruff } from "./ruff";
import { environmentsOf, PythonRunner } from "./runner";

/**
 * Weak keys, so that this map does not keep a page in memory.
 */
const runners = new WeakMap<Page, PythonRunner>();

/** A window's runner; its sessions and runs end with the window. */
export function runnerOf(page: Page): PythonRunner {
  let runner = runners.get(page);
  if (!runner) {
    const made = new PythonRunner(page.home);
    page.onLeave(() => made.end());
    runners.set(page, made);
    runner = made;
  }
  return runner;
}

export const pythonFamily: Family<PythonBridge> = {
  listeners: ["onPythonEnvProgress", "onPythonOutput"],
  open(page) {
    const environments = environmentsOf(page.home);
    page.onLeave(environments.listen((progress) => page.emit("onPythonEnvProgress", progress)));
    return {
      async pythonExecute(projectId, code, workDir, _source, fileName, options) {
        const sessionKey = options?.sessionKey;
        // Without a session key `onText` stays undefined, and the output comes only with the
        // result.
        const printed = new LiveOutput((text) => page.emit("onPythonOutput", { sessionKey, text }));
        const result = await runnerOf(page).run({
          projectId: projectId || "default-project",
          projectFolder: page.project?.folder ?? null,
          code,
          workDir,
          fileName,
          options,
          onText: sessionKey === undefined ? undefined : printed.add,
        });
        printed.end();
        return result;
      },
      async pythonInterrupt(projectId, name) {
        return { success: true, ...(await runnerOf(page).interrupt(projectId || "default-project", name)) };
      },
      pythonEndSession: (projectId, sessionKey) =>
        runnerOf(page).endSession(projectId || "default-project", sessionKey),
      pythonEnsureEnv(projectId, _folder, force) {
        // Not awaited: the window follows the build through progress events or asks for the state.
        void environments.ensure(projectId, force);
      },
      pythonEnvState: (projectId) => environments.state(projectId),
      async pythonInitEnv(projectId) {
        await environments.ensure(projectId);
        return environments.state(projectId).ready;
      },
      async pythonInstallPackage(projectId, spec) {
        // The first character must be a letter or digit, so that pip does not read the text as an
        // option: "scipy>=1" passes, "--user" does not.
        if (!/^[A-Za-z0-9]/.test(spec.trim()))
          return { success: false, error: "Enter the name of a package." };
        // The whole text is one argument, so "numpy scipy" does not become two packages.
        const error = await environments.pip(projectId, ["install", spec.trim()]);
        return error === null ? { success: true } : { success: false, error };
      },
      pythonRuff: ({ mode, source }) => ruff.ask(mode, source),
      async pythonExportScript(code, file) {
        await mkdir(path.dirname(file), { recursive: true });
        await writeWhole(file, code);
      },
    };
  },
};
