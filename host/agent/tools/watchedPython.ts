import { readdir, stat } from "node:fs/promises";
import { homedir } from "node:os";
import path from "node:path";
import type { PythonRunResult } from "../../../bridge/python";
import { sandboxHostAllowlist } from "../../../bridge/rules/allowedSites";
import { isPrivateRelativePath } from "../../../bridge/rules/paths";
import { realPathOf } from "../../files/privateFolder";
import { filesOf, readTree } from "../../files/tree";
import { runnerOf } from "../../python";
import { applicationRoot } from "../../root";
import { getPermissions } from "../permissions";
import { ToolRefusal, type ToolContext } from "./context";

/** In seconds. */
export const LONGEST_RUN = 600;
const LIBRARY_DATA = /\.(?:h5|hdf5?|nc|parquet|feather|arrow|duckdb)\b/i;
const LARGEST_DATA = 1 << 30;

/** Runs a program under the eyes of `sitecustomize.py`, and keeps what rewinding needs. */
export async function runWatched(
  context: ToolContext,
  code: string,
  onText: (text: string) => void,
): Promise<{ result: PythonRunResult; changed: string[] }> {
  const { page, projectId, folder, changes, turn } = context;
  const project = await realPathOf(folder);
  const home = await realPathOf(page.home.folder);
  const { sandboxMode, extraHosts } = await getPermissions(page.home);
  const log = changes.openLog(turn);
  const settings = {
    project,
    log: log.name,
    copies: log.folder,
    closed: [home, ...(await privateFolders(project))],
    open: [path.join(home, "python")],
    // Libraries keep caches there.
    writable:
      sandboxMode === "workspace-write"
        ? [path.join(homedir(), ".cache"), path.join(homedir(), ".config", "matplotlib")]
        : null,
    sites: [...sandboxHostAllowlist, ...extraHosts.map((host) => host.toLowerCase())],
  };
  const finishData = await keepData(context, project, code);
  const time = AbortSignal.timeout(LONGEST_RUN * 1000);
  const result = await runnerOf(page).run({
    projectId: projectId || "default-project",
    projectFolder: folder,
    code,
    // Stopping a file of the user's by its name leaves this alone.
    fileName: "program of the assistant",
    signal: AbortSignal.any([context.signal, time]),
    onText,
    environment: {
      ...Object.fromEntries(namesOfKeys().map((name) => [name, undefined])),
      PYTHONPATH: path.join(applicationRoot, "host", "agent", "python"),
      QUILLMAR_WATCH: JSON.stringify(settings),
    },
  });
  const written = await log.close();
  if (time.aborted) result.session_note = `It was ended after ${LONGEST_RUN} seconds. Try a smaller part.`;
  // Without its first line nobody knows what the program has read.
  if (written === null) throw new ToolRefusal(errorText(result) || "The program could not be watched.");
  const changed = [...(await finishData()), ...written.map((file) => path.relative(project, file))];
  await changes.tidy();
  return { result, changed };
}

/**
 * Libraries write some kinds of data on their own, unseen by the watch. Files of these kinds that a program
 * names are kept before it runs. Answers what to call after it: which of them have changed.
 */
async function keepData(
  { changes, turn }: ToolContext,
  project: string,
  code: string,
): Promise<() => Promise<string[]>> {
  const kept: { name: string; finish(): Promise<boolean> }[] = [];
  const tree = LIBRARY_DATA.test(code) ? await readTree(project) : [];
  for (const { name, path: file } of filesOf(tree)) {
    const place = path.relative(project, file);
    const isMeant = LIBRARY_DATA.test(name) && code.includes(name) && !isPrivateRelativePath(place);
    const about = isMeant && (await stat(file).catch(() => null));
    if (about && about.size <= LARGEST_DATA) {
      kept.push({ name: place, finish: await changes.keep(turn, file) });
    }
  }
  return async () => {
    const changed: string[] = [];
    for (const { name, finish } of kept) if (await finish()) changed.push(name);
    return changed;
  };
}

/** The variables in which the user keeps keys for other programs, also within an address. */
function namesOfKeys(): string[] {
  return Object.entries(process.env).flatMap(([name, value = ""]) =>
    /key|token|secret|passw|credential|auth/i.test(name) || /:\/\/[^/\s]*:[^/\s]*@/.test(value) ? [name] : [],
  );
}

/** With the places that links of that name lead to. */
async function privateFolders(project: string): Promise<string[]> {
  const names = (await readdir(project)).filter((name) => isPrivateRelativePath(name));
  const folders = names.map((name) => path.join(project, name));
  return [...folders, ...(await Promise.all(folders.map(realPathOf)))];
}

export function errorText({ error }: PythonRunResult): string {
  return typeof error === "string" ? error : error?.user_traceback || error?.message || "";
}
