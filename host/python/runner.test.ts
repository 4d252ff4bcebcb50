/*
 * Runs real Python programs through one `PythonRunner` in a temporary folder, and checks sessions,
 * interruption, errors, figures, written files, output limits and child processes. The `run`
 * helper gives all its sessions the same project and key, so a "continue" run meets what the run
 * before it left behind, and these tests depend on running one after another. The machine needs a
 * Python with sympy and matplotlib.
 */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import type { PythonError } from "../../bridge/python";
import { openHome } from "../home";
import { PythonRunner } from "./runner";

let folder = "";
let runner: PythonRunner;

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "quillmar-python-"));
  runner = new PythonRunner(await openHome(path.join(folder, "home")));
});

afterAll(async () => {
  // The interpreters end first, so that none still works in the folder while it is deleted.
  await runner.end();
  await rm(folder, { recursive: true, force: true });
});

/**
 * Without `session` the options are undefined, and `displayLast` has no effect.
 */
function run(
  code: string,
  session?: "fresh" | "continue",
  displayLast?: boolean,
  onText?: (text: string) => void,
) {
  return runner.run({
    onText,
    projectId: "p",
    projectFolder: folder,
    code,
    fileName: "try.py",
    options: session && { session, sessionKey: "try.py", displayLast },
  });
}

/** Answers when the program has printed something. */
async function begin(code: string, session: "fresh" | "continue") {
  // The run's promise is handed back inside an object. Returned bare, it would be awaited by the
  // async function, and `begin` would answer only after the program had ended.
  let ended!: ReturnType<typeof run>;
  await new Promise<void>((resolve) => {
    // Only the first text counts, as resolving again does nothing. A program that prints nothing
    // would keep `begin` waiting.
    ended = run(code, session, false, () => resolve());
  });
  return { ended };
}

describe("a live session", () => {
  it("keeps its variables until it is started afresh", async () => {
    await run("x = 20", "fresh");
    expect((await run("x += 1\nprint(x)", "continue")).stdout).toBe("21\n");
    const fresh = await run("print(x)", "fresh");
    expect(fresh).toMatchObject({ success: false, error: { type: "NameError" } });
  });

  it("answers the last value in the forms that it has", async () => {
    const result = await run("import sympy\nsympy.sqrt(sympy.Symbol('a'))", "fresh", true);
    expect(result.display).toMatchObject({ "text/plain": "sqrt(a)" });
    expect(result.display?.["text/latex"]).toContain("\\sqrt{a}");
    // The semicolon suppresses the last value, although `displayLast` is set.
    expect((await run("1;", "continue", true)).display).toBeUndefined();
  });

  it("finds what lies beside its file, and runs in the project's folder", async () => {
    const scripts = path.join(folder, "scripts");
    await mkdir(scripts);
    await writeFile(path.join(scripts, "helpers.py"), "answer = 42");
    // `scripts` appears only in the session key, so importing `helpers` shows that the key's
    // folder is searched, while the working directory stays the project's.
    const result = await runner.run({
      projectId: "p",
      projectFolder: folder,
      code: "import os, helpers\nprint(helpers.answer, os.getcwd(), __file__)",
      fileName: "fit.py",
      options: { session: "fresh", sessionKey: path.join(scripts, "fit.py") },
    });
    expect(result.stdout).toBe(`42 ${folder} ${path.join(scripts, "fit.py")}\n`);
  });

  it("can be stopped without losing its variables", async () => {
    await run("x = 5", "fresh");
    const endless = run("while True: pass", "continue");
    // The run may not be under way at the first try, which then stops nothing; polling repeats
    // until one run was stopped.
    await expect.poll(() => runner.interrupt("p", "try.py")).toMatchObject({ stopped: 1 });
    expect((await endless).error).toMatchObject({
      type: "KeyboardInterrupt",
      message: "The run was stopped.",
    });
    // The variable is still there, so the run was interrupted and the process not replaced.
    expect((await run("print(x)", "continue")).stdout).toBe("5\n");
  });

  it("interrupts a program once, and ends one that does not listen only when it is stopped again", async () => {
    // `Interpreter.interrupt` repeats its signal every 100 ms, so several are sent during the half
    // second of tidying. A second KeyboardInterrupt would break off that sleep and "tidy" would
    // not appear. Half a second is well within the two seconds of patience, hence stopped: 1.
    const tidying = await begin(
      "import time\ntry: print('on'); time.sleep(20)\nexcept KeyboardInterrupt: time.sleep(0.5); print('tidy')",
      "fresh",
    );
    expect(await runner.interrupt("p", "try.py")).toEqual({ stopped: 1, stillRunning: 0 });
    expect((await tidying.ended).stdout).toBe("on\ntidy\n");

    // Signal 2 is SIGINT, which this program ignores. The first interrupt therefore waits out its
    // two seconds and reports one run still going; the second ends it.
    const deaf = await begin(
      "import signal\nsignal.signal(2, signal.SIG_IGN)\nprint('on')\nwhile True: pass",
      "continue",
    );
    expect(await runner.interrupt("p", "try.py")).toEqual({ stopped: 0, stillRunning: 1 });
    expect(await runner.interrupt("p", "try.py")).toEqual({ stopped: 1, stillRunning: 0 });
    // An ended process gives no answer of its own; `wasStopped` makes the error a
    // KeyboardInterrupt instead of "ProcessEnded".
    expect((await deaf.ended).error).toMatchObject({ type: "KeyboardInterrupt" });
  });

  // Descriptor 4 is the pipe on which the driver sends its answers. The line written there is not
  // JSON, so `answerIn` gives null and the host goes on waiting for the real answer. NaN would
  // likewise make an answer that `JSON.parse` rejects.
  it.each([
    ["closes its output", "import sys\nsys.stdout.close()"],
    ["shows numbers that JSON lacks", "class A:\n  _repr_json_ = lambda self: [float('nan')]\nA()"],
    ["writes to the host", "import os\n_ = os.write(4, b'?\\n')"],
  ])("outlives a program that %s", async (_, code) => {
    expect((await run(code, "fresh", true)).error).toBeUndefined();
    expect(await run("print('on')", "continue")).toMatchObject({ stdout: "on\n", success: true });
  });

  it("goes on after a program that ends Python itself, and says so", async () => {
    // `os._exit` leaves at once, so no answer is sent and the exit event settles the run with
    // null.
    expect((await run("import os; os._exit(3)", "fresh")).error).toMatchObject({ type: "ProcessEnded" });
    const next = await run("print('on')", "continue");
    expect(next).toMatchObject({ success: true, stdout: "on\n" });
    expect(next.session_note).toContain("without the earlier variables");
  });
});

describe("a run", () => {
  it("names the user's own lines when it fails", async () => {
    const { error } = await run("\n\ndef half(n):\n    return n / 0\n\nhalf(4)");
    const own = (error as PythonError).user_traceback;
    expect(own).toContain('File "try.py", line 4, in half');
    expect(own).toContain("return n / 0");
    expect(own).not.toContain("driver.py");
  });

  it("leaves out what a library did below the user's lines", async () => {
    const { error, stderr } = await run(
      "import json, warnings\nwarnings.warn('odd')\ndef read(): json.loads('{')\nread()",
    );
    const own = (error as PythonError).user_traceback;
    // The frame in `read` and the final error line stay, while the frames inside the json module
    // between them go.
    expect(own).toMatch(/in read[\s\S]*JSONDecodeError: /);
    expect(own).not.toContain("decoder.py");
    // The anchor at the start also shows that the name is printed without a folder or the driver's
    // run number.
    expect(stderr).toMatch(/^try\.py:2: UserWarning: odd/);
  });

  it("collects each figure once, shown or not", async () => {
    // The first figure is shown and the second is not; two plots mean that `show` neither loses a
    // figure nor adds it twice.
    const result = await run(
      "import matplotlib.pyplot as plt\nplt.plot([1, 2])\nplt.show()\nplt.figure()\nplt.plot([2, 1])",
    );
    expect(result.error).toBeUndefined();
    expect(result.plots?.map((plot) => plot.slice(0, 8))).toEqual(["iVBORw0K", "iVBORw0K"]);
  });

  it("names the pages and films that it wrote into the project", async () => {
    // The page is opened for writing and then for reading, and must be listed once.
    const code = `
import matplotlib.pyplot as plt, os
from matplotlib.animation import FuncAnimation
os.makedirs("out", exist_ok=True)
open("out/plot.html", "w").write("<p>")
open("out/plot.html").read()
figure = plt.figure()
FuncAnimation(figure, lambda step: [], frames=2).save("wave.gif", writer="pillow")
plt.close()`;
    expect(await run(code)).toMatchObject({
      html_plots_saved: [path.join("out", "plot.html")],
      animations_saved: ["wave.gif"],
    });
    // Reading a page that an earlier run wrote does not count as making it.
    expect((await run("print(open('out/plot.html').read())")).html_plots_saved).toBeUndefined();
  });

  it("keeps the beginning and the end of endless output", async () => {
    // This prints about 2.29 million characters. `Output` keeps the first million and about the
    // last 250,000, so roughly 1.25 million remain, below the limit checked here.
    const { stdout } = await run("print('first')\nfor n in range(200000): print('line', n)\nprint('last')");
    expect(stdout).toMatch(/^first\nline 0\n/);
    expect(stdout).toMatch(/ of output left out …[\s\S]*line 199999\nlast\n$/);
    expect(stdout?.length).toBeLessThan(1_600_000);
  });

  it("shows what its child processes print, and ends them with it", async () => {
    const mark = path.join(folder, "still-there");
    // The background shell sends its output to /dev/null, so it does not hold the program's pipes
    // open. It would create the file after one second if it were left alive.
    await writeFile(
      path.join(folder, "child.sh"),
      `echo from the child; (sleep 1; touch "${mark}") >/dev/null 2>&1 &`,
    );
    const result = await run("import subprocess; subprocess.run(['sh', 'child.sh'])");
    expect(result.stdout).toBe("from the child\n");
    // Waits past that second, so a file that is still absent means the background shell was ended
    // with the run.
    await new Promise((resolve) => setTimeout(resolve, 1300));
    expect((await run(`import os; print(os.path.exists(${JSON.stringify(mark)}))`)).stdout).toBe("False\n");
  });
});
