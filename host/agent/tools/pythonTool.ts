import { tool } from "ai";
import { randomUUID } from "node:crypto";
import { mkdir, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { homedir } from "node:os";
import path from "node:path";
import { z } from "zod";
import type { PythonRunResult } from "../../../bridge/python";
import { sandboxHostAllowlist } from "../../../bridge/rules/allowedSites";
import { isPrivateRelativePath } from "../../../bridge/rules/paths";
import { aiWorkspaceSubfolders, projectFolders } from "../../../bridge/rules/projectLayout";
import { realPathOf } from "../../files/privateFolder";
import { configFile } from "../../assistant";
import { runnerOf } from "../../python";
import { applicationRoot } from "../../root";
import { getPermissions } from "../permissions";
import { NOT_ALLOWED, ToolRefusal, type ToolContext } from "./context";

const LONGEST_RUN = 600;
const MOST_OUTPUT = 20_000;

export function pythonTool(context: ToolContext) {
  return {
    run_python: tool({
      description:
        "Runs Python in the project folder, with numpy, scipy, sympy, matplotlib and pandas. Print what you need to know. Figures are saved by themselves. Other programs cannot be started.",
      inputSchema: z.object({
        code: z.string().min(1),
        purpose: z.string().describe("What it does, in a few words for the user"),
      }),
      async execute({ code, purpose }, { toolCallId }) {
        const prompt = `Run Python for this request? ${purpose}\n\n${code}`;
        if (!(await context.mayChange("python", prompt))) throw new ToolRefusal(NOT_ALLOWED);
        const stopTelling = tellTime(context);
        try {
          const { result, changed } = await runWatched(context, code, stopTelling.onText);
          context.touched.set(toolCallId, changed);
          const figures = await saveFigures(context, result.plots ?? []);
          const files = changed.length > 0 && `Files written or removed: ${changed.join(", ")}`;
          return [reportOf(result), files, ...figures].filter(Boolean).join("\n");
        } finally {
          stopTelling.end();
        }
      },
    }),
  };
}

async function runWatched(
  context: ToolContext,
  code: string,
  onText: (text: string) => void,
): Promise<{ result: PythonRunResult; changed: string[] }> {
  const { page, projectId, folder, changes, turn } = context;
  const log = `python-${randomUUID()}`;
  const project = await realPathOf(folder);
  const home = await realPathOf(page.home.folder);
  const { sandboxMode, extraHosts } = await getPermissions(page.home);
  const hidden = await privateFolders(project);
  const settings = {
    project,
    log,
    copies: path.dirname(changes.copyPath(log)),
    closed: [home, ...hidden],
    hidden: [...hidden, configFile(page.home)],
    open: [path.join(home, "python")],
    // Libraries keep caches there.
    writable:
      sandboxMode === "workspace-write"
        ? [path.join(homedir(), ".cache"), path.join(homedir(), ".config", "matplotlib")]
        : null,
    sites: [...sandboxHostAllowlist, ...extraHosts.map((host) => host.toLowerCase())],
  };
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
      PYTHONPATH: path.join(applicationRoot, "host", "agent", "python"),
      QUILLMAR_WATCH: JSON.stringify(settings),
    },
  });
  const written = await readFile(changes.copyPath(log), "utf8").catch(() => null);
  if (time.aborted) result.session_note = `It was ended after ${LONGEST_RUN} seconds. Try a smaller part.`;
  // Without its first line nobody knows what the program has read.
  if (written === null) throw new ToolRefusal(messageOf(result) || "The program could not be watched.");
  await rm(changes.copyPath(log), { force: true });
  const changed: string[] = [];
  for (const line of written.split("\n").filter(Boolean)) {
    const { path: file, copy } = JSON.parse(line) as { path: string; copy: string | null };
    if (await changes.takeOver(turn, file, copy)) changed.push(path.relative(project, file));
  }
  return { result, changed };
}

/** With the places that links of that name lead to. */
async function privateFolders(project: string): Promise<string[]> {
  const names = (await readdir(project)).filter((name) => isPrivateRelativePath(name));
  const folders = names.map((name) => path.join(project, name));
  return [...folders, ...(await Promise.all(folders.map(realPathOf)))];
}

function tellTime({ page, signal }: ToolContext): { onText(text: string): void; end(): void } {
  const started = Date.now();
  let tail = "";
  const tell = (): void => {
    if (signal.aborted) return;
    const elapsed = Math.round((Date.now() - started) / 1000);
    page.emit("onToolProgress", { tool: "Python", elapsed_s: elapsed, limit_s: LONGEST_RUN, tail });
  };
  tell();
  const timer = setInterval(tell, 1000);
  return {
    onText: (text) => void (tail = text.trimEnd().split("\n").at(-1)?.slice(0, 200) || tail),
    end: () => clearInterval(timer),
  };
}

function reportOf(result: PythonRunResult): string {
  const { success, stdout, stderr } = result;
  const parts = [
    success ? "It ran." : "It failed.",
    stdout && `Printed:\n${cut(stdout)}`,
    stderr && `Warnings:\n${cut(stderr)}`,
    cut(messageOf(result)),
    result.session_note,
  ];
  return parts.filter(Boolean).join("\n");
}

function messageOf({ error }: PythonRunResult): string {
  return typeof error === "string" ? error : error?.user_traceback || error?.message || "";
}

/** The beginning says what ran, the end how it came out. */
function cut(text: string): string {
  if (text.length <= MOST_OUTPUT) return text;
  const half = MOST_OUTPUT / 2;
  return `${text.slice(0, half)}\n[… ${text.length - MOST_OUTPUT} characters left out …]\n${text.slice(-half)}`;
}

async function saveFigures({ folder }: ToolContext, plots: string[]): Promise<string[]> {
  const place = path.join(projectFolders.workspace, aiWorkspaceSubfolders.plots);
  if (plots.length > 0) await mkdir(path.join(folder, place), { recursive: true });
  return Promise.all(
    plots.map(async (plot, index) => {
      const stamp = new Date().toISOString().slice(0, 19).replaceAll(":", "-");
      const name = path.join(place, `figure_${stamp}_${index + 1}.png`);
      await writeFile(path.join(folder, name), Buffer.from(plot, "base64"), { flag: "wx" });
      return `A figure was saved as ${name}. Show it to the user with ![what it shows](${path.join(folder, name)}).`;
    }),
  );
}
