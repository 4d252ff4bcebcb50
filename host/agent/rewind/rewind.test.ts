import { existsSync } from "node:fs";
import { mkdir, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { beforeEach, expect, it } from "vitest";
import { setPermissions } from "../permissions";
import { testHostForEach } from "../testHost";
import { ConversationChanges } from "./changes";

const test = testHostForEach();
beforeEach(async () => {
  await setPermissions(test.page.home, { sandboxMode: "danger-full-access", approvalPolicy: "never" });
});

/** The assistant does this in a turn. */
async function act(turn: number, name: string, args: object): Promise<void> {
  test.models.reply({ calls: [{ name, args }] }, { text: "Done." });
  expect(await test.ask("Do it", turn)).toMatchObject({ text: "Done." });
}

const run = (turn: number, code: string): Promise<void> =>
  act(turn, "run_python", { code, purpose: "Works" });
const edit = (turn: number, find: string, replace: string): Promise<void> =>
  act(turn, "edit_file", { path: "notes.md", find, replace });
const read = (name: string): Promise<string> => readFile(test.file(name), "utf8");

it("puts back what tools and programs changed, removed and moved, and keeps what they made", async () => {
  await mkdir(test.file("data/old"), { recursive: true });
  const files = ["data/a.csv", "data/b.csv", "data/old/c.csv", "gone.md"];
  for (const name of files) await writeFile(test.file(name), name);
  await edit(1, "two", "2");
  await run(
    1,
    `import os, shutil
open("notes.md", "a").write("three")
open("new.md", "w").write("new")
os.remove("gone.md")
os.rename("data/b.csv", "data/renamed.csv")
shutil.move("data/old", "older")
shutil.rmtree("data")
open("passing.txt", "w").close(); os.remove("passing.txt")`,
  );
  expect(await read("notes.md")).toBe("one\n2\nthree");
  const { files: listed } = await test.host.rewindPreview("c", 1);
  expect(listed.map(({ status, path }) => `${status} ${path}`).toSorted()).toEqual([
    "changed notes.md",
    ...files.map((name) => `deleted ${name}`),
  ]);
  expect(await test.host.rewindChat("c", 1, true)).toEqual({ success: true });
  expect(await read("notes.md")).toBe("one\ntwo\n");
  for (const name of files) expect(await read(name)).toBe(name);
  expect(await readdir(test.folder)).toEqual(expect.arrayContaining(["new.md", "older"]));
  expect((await test.host.rewindPreview("c", 1)).files).toEqual([]);
}, 20_000);

it("puts back data that a library wrote on its own", async () => {
  await writeFile(test.file("lake.h5"), "old");
  await writeFile(test.file("other.h5"), "old");
  await run(
    1,
    `import ctypes
libc = ctypes.CDLL(None)
libc.write(libc.open(b"lake.h5", 1), b"new", 3)
print(open("other.h5").read())`,
  );
  expect(await read("lake.h5")).toBe("new");
  expect(test.sent).toContain("Files written or removed: lake.h5");
  expect((await test.host.rewindPreview("c", 1)).files).toEqual([{ status: "changed", path: "lake.h5" }]);
  expect(await test.host.rewindChat("c", 1, true)).toEqual({ success: true });
  expect(await read("lake.h5")).toBe("old");
});

it.each([
  ["after the last answer", false],
  ["between two answers", true],
])("keeps the user's edit from %s beside the file", async (_, isBetween) => {
  await edit(1, "two", "2");
  await writeFile(test.file("notes.md"), "my own words");
  if (isBetween) await edit(2, "my own", "other");
  expect(await test.host.rewindChat("c", 1, true)).toEqual({ success: true });
  expect(await read("notes.md")).toBe("one\ntwo\n");
  expect(await read("notes (your edits).md")).toBe("my own words");
});

it("keeps the user's edit from between two steps of one answer beside the file", async () => {
  await setPermissions(test.page.home, { approvalPolicy: "ask" });
  test.beforeDecision = async () => {
    if ((await read("notes.md")).startsWith("1")) await writeFile(test.file("notes.md"), "1\ntwo\nmine");
  };
  const change = (find: string, replace: string) => ({
    calls: [{ name: "edit_file", args: { path: "notes.md", find, replace } }],
  });
  const other = { calls: [{ name: "write_file", args: { path: "other.md", content: "" } }] };
  test.models.reply(change("one", "1"), other, change("two", "2"), change("2", "II"), { text: "Done." });
  await test.ask("Do it");
  expect(await read("notes.md")).toBe("1\nII\nmine");
  expect(await test.host.rewindChat("c", 1, true)).toEqual({ success: true });
  expect(await read("notes.md")).toBe("one\ntwo\n");
  expect(await read("notes (your edits).md")).toBe("1\ntwo\nmine");
});

it("can take back older changes after the conversation alone went back", async () => {
  await edit(1, "two", "2");
  await edit(2, "2", "II");
  expect(await test.host.rewindChat("c", 2, false)).toEqual({ success: true });
  expect((await test.host.rewindPreview("c", 2)).files).toEqual([]);
  await edit(2, "II", "zwei");
  expect(await test.host.rewindChat("c", 1, true)).toEqual({ success: true });
  expect(await read("notes.md")).toBe("one\ntwo\n");
  expect(await readdir(test.folder)).not.toContain("notes (your edits).md");
});

it("puts back what a program changed that was killed together with the host", async () => {
  await edit(2, "one", "1");
  const changes = new ConversationChanges(test.page.home, "c");
  const log = "python-1-00000000-0000-4000-8000-000000000000";
  await writeFile(changes.copyPath(`${log}-1`), "as it was");
  const entry = JSON.stringify({ path: test.file("notes.md"), copy: `${log}-1` });
  await writeFile(changes.copyPath(log), `${entry}\n{"pa`);
  expect(await test.host.rewindChat("c", 1, true)).toEqual({ success: true });
  expect(await read("notes.md")).toBe("as it was");
});

it("does not bring back a project that is gone", async () => {
  await edit(1, "one", "1");
  await rm(test.folder, { recursive: true });
  const error = expect.stringContaining("the project's folder is not there") as string;
  expect(await test.host.rewindChat("c", 1, true)).toEqual({ success: false, error });
  expect(existsSync(test.folder)).toBe(false);
});

it("says that it does not know when its record was damaged", async () => {
  await edit(1, "two", "2");
  const [conversation = ""] = await readdir(test.page.home.path("rewind"));
  await writeFile(test.page.home.path("rewind", conversation, "changes.json"), "[{");
  for (const _ of [1, 2]) await expect(test.host.rewindPreview("c", 1)).rejects.toThrow("damaged");
  expect(await test.host.rewindChat("c", 1, true)).toMatchObject({ success: false });
  expect(await test.host.rewindChat("c", 1, false)).toEqual({ success: true });
  await rm(test.page.home.path("rewind"), { recursive: true });
});
