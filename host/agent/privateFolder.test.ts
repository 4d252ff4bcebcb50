import { spawnSync } from "node:child_process";
import { mkdir, writeFile } from "node:fs/promises";
import { expect, it, vi } from "vitest";
import type { TurnMessage } from "../../bridge/assistant";
import { testHostForEach } from "./testHost";

const test = testHostForEach();

it("no tool reads the private folder or the keys, whichever way a path leads there", async () => {
  vi.stubEnv("OTHER_API_KEY", "from the environment");
  vi.stubEnv("DATABASE", "postgres://me:from-the-environment@lab");
  await mkdir(test.file("../PROJECT"));
  await writeFile(test.file("../PROJECT/notes.md"), "a secret");
  const paths = ["private/diary.md", "shortcut/diary.md", "ai/../private/diary.md", "../PROJECT/notes.md"];
  const reads = paths.map((path) => ({
    name: "read_file",
    args: { path },
  }));
  const code = `
import os, shutil, socket, sqlite3, subprocess
home = ${JSON.stringify(test.page.home.folder)}
for attempt in (
    lambda: open("private/diary.md").read(),
    lambda: open("shortcut/diary.md").read(),
    lambda: os.rename("private/diary.md", "open.md"),
    lambda: os.rename(os.getcwd(), "../elsewhere"),
    lambda: shutil.copytree("private", "open"),
    lambda: subprocess.run(["cat", "private/diary.md"]),
    lambda: sqlite3.connect("file:private/diary.md?mode=ro", uri=True),
    lambda: open(home + "/assistant.json").read(),
    lambda: open("/proc/self/environ").read(),
    lambda: socket.create_connection(("127.0.0.1", 9)),
    lambda: socket.socket(socket.AF_UNIX).connect("/run/other-program.sock"),
):
    try:
        print("got", attempt())
    except PermissionError as error:
        print("refused")
print(os.environ.get("OTHER_API_KEY", os.environ.get("DATABASE")))
`;
  test.models.reply(
    {
      calls: [
        ...reads,
        { name: "search_project", args: { phrase: "secret" } },
        { name: "run_python", args: { code, purpose: "Reads" } },
      ],
    },
    { text: "No." },
  );
  expect((await test.ask("What is in my diary?")).text).toBe("No.");
  expect(test.sent.match(/never sent to the assistant/g)).toHaveLength(3);
  expect(test.sent).toContain('PROJECT/notes.md\\" is outside the project');
  expect(test.sent).toContain([...Array<string>(11).fill("refused"), "None"].join("\\n"));
  expect(test.sent).not.toMatch(/a secret|scripted-key|from.the.environment/);
}, 20_000);

const canHide = spawnSync("unshare", ["--user", "--mount", "true"]).status === 0;

it.runIf(canHide)("no library reads them on its own either, nor uncovers them", async () => {
  const { home } = test.page;
  const places = [test.file("private/diary.md"), home.path("assistant.json"), home.path("host.json")];
  const code = `
import ctypes, os
libc = ctypes.CDLL(None)
for cover in ("private", ${JSON.stringify(home.folder)}):
    libc.umount2(cover.encode(), 2)
for place in ${JSON.stringify(places)} + ["notes.md"]:
    bytes = ctypes.create_string_buffer(1000)
    file = libc.open(os.fsencode(place), 0)
    print(libc.read(file, bytes, 1000), bytes.value.decode())
open("new.md", "w").write("x")`;
  test.models.reply({ calls: [{ name: "run_python", args: { code, purpose: "Reads" } }] }, { text: "No." });
  await test.ask("Read");
  expect(test.sent).toContain("-1 \\n-1 \\n-1 \\n8 one\\ntwo");
  expect(test.sent).not.toMatch(/a secret|scripted-key/);
  expect(test.sent).toContain("Files written or removed: new.md");
});

it("a pinned file of it is refused, and the next question works", async () => {
  const attachments = [{ path: test.file("private/diary.md"), name: "diary.md", mode: "text" as const }];
  const pinned: TurnMessage = { role: "user", content: "Read this", attachments };
  expect((await test.ask(pinned)).error).toContain("never sent to the assistant");
  const inInstruction = { systemInstruction: "a secret", pinned: [test.file("shortcut/diary.md")] };
  expect((await test.ask("Read", 1, [], inInstruction)).error).toContain("never sent to the assistant");
  test.models.reply({ text: "Fine." });
  expect((await test.ask("Hello", 2, [pinned])).text).toBe("Fine.");
  expect(test.sent).not.toContain("a secret");
});
