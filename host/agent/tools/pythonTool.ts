/*
 * Offers the model one tool that runs a program it wrote and turns the outcome into a single text.
 * The run, its limits and the list of changed files come from `runWatched`; meanwhile a timer
 * shows the window the elapsed time and the last printed line. What changed goes into the turn's
 * shared `touched` map under the call's id, and figures are written only once the run is over.
 */
import { tool } from "ai";
import { mkdir, writeFile } from "node:fs/promises";
import path from "node:path";
import { z } from "zod";
import type { PythonRunResult } from "../../../bridge/python";
import { aiWorkspaceSubfolders, projectFolders } from "../../../bridge/rules/projectLayout";
import { NOT_ALLOWED, ToolRefusal, type ToolContext } from "./context";
import { errorText, LONGEST_RUN, runWatched } from "./watchedPython";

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
        // Every run asks under the same subject, so one yes covers the later programs of this
        // turn, whatever their code.
        if (!(await context.mayChange("python", prompt))) throw new ToolRefusal(NOT_ALLOWED);
        const stopTelling = tellTime(context);
        try {
          const { result, changed } = await runWatched(context, code, stopTelling.onText);
          // Recorded before the figures are saved, so that a failed write there cannot lose track
          // of what the program changed.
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

function tellTime({ page, signal }: ToolContext): { onText(text: string): void; end(): void } {
  const started = Date.now();
  let printed = "";
  const tell = (): void => {
    if (signal.aborted) return;
    const elapsed = Math.round((Date.now() - started) / 1000);
    // Printed text mostly ends with a line break, which would leave an empty last line: "step
    // 1\nstep 2\n" gives "step 2" only because the end is trimmed first.
    const tail = printed.trimEnd().split("\n").at(-1)?.slice(0, 200) ?? "";
    page.emit("onToolProgress", { tool: "Python", elapsed_s: elapsed, limit_s: LONGEST_RUN, tail });
  };
  tell();
  const timer = setInterval(tell, 1000);
  return {
    // A line comes in several pieces.
    onText: (text) => void (printed = (printed + text).slice(-1000)),
    end: () => clearInterval(timer),
  };
}

function reportOf(result: PythonRunResult): string {
  const { success, stdout, stderr } = result;
  const parts = [
    success ? "It ran." : "It failed.",
    stdout && `Printed:\n${cut(stdout)}`,
    stderr && `Warnings:\n${cut(stderr)}`,
    cut(errorText(result)),
    result.session_note,
  ];
  return parts.filter(Boolean).join("\n");
}

/** The beginning says what ran, the end how it came out. */
function cut(text: string): string {
  // A text of 25,000 characters keeps its first and last 10,000 and reports 5,000 as left out.
  // Output, warnings and error are cut separately, so a report can be longer than this limit.
  if (text.length <= MOST_OUTPUT) return text;
  const half = MOST_OUTPUT / 2;
  return `${text.slice(0, half)}\n[… ${text.length - MOST_OUTPUT} characters left out …]\n${text.slice(-half)}`;
}

async function saveFigures({ folder }: ToolContext, plots: string[]): Promise<string[]> {
  const place = path.join(projectFolders.workspace, aiWorkspaceSubfolders.plots);
  if (plots.length > 0) await mkdir(path.join(folder, place), { recursive: true });
  return Promise.all(
    plots.map(async (plot, index) => {
      // Colons are not allowed in Windows file names, so 14:05:09 becomes 14-05-09. The index
      // tells apart the figures of one run, and the flag `wx` makes a write fail rather than
      // replace a file.
      const stamp = new Date().toISOString().slice(0, 19).replaceAll(":", "-");
      const name = path.join(place, `figure_${stamp}_${index + 1}.png`);
      await writeFile(path.join(folder, name), Buffer.from(plot, "base64"), { flag: "wx" });
      return `A figure was saved as ${name}. Show it to the user with ![what it shows](${path.join(folder, name)}).`;
    }),
  );
}
