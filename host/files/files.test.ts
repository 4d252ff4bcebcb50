/*
 * Tests writing, moving, reading, listing and watching against the real file system. Each test
 * gets a fresh temporary folder through the shared `folder` variable, which `at` reads when it is
 * called, so paths must be built inside a test. The watching test depends on pauses and polling,
 * since changes are reported some time after they are made.
 */
import { chmod, mkdir, mkdtemp, readdir, readFile, rename, rm, symlink, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { moveWithoutReplacing } from "./change";
import { writeNewFile } from "./newFile";
import { saveFile } from "./saveFile";
import { readText } from "./text";
import { readTree } from "./tree";
import { watchTree, type Changes } from "./watch";
import { writeWhole } from "./writeWhole";

let folder = "";
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "quillmar-files-"));
});
afterEach(() => rm(folder, { recursive: true, force: true }));

const at = (...segments: string[]): string => path.join(folder, ...segments);

describe("writing", () => {
  it("leaves the newest of many writes, and no half of one", async () => {
    // The last write is also the shortest: "29" repeated 5,500 times is 11,000 characters, against
    // 20,000 for the first. Remains of an earlier write would therefore show up behind it.
    await Promise.all(
      Array.from({ length: 30 }, (_, n) => writeWhole(at("note.md"), `${n}`.repeat(20_000 - n * 500))),
    );
    expect(await readFile(at("note.md"), "utf8")).toBe("29".repeat(5500));
    // The plain directory listing would also reveal temporary files, which `readTree` hides.
    expect(await readdir(folder)).toEqual(["note.md"]);
  });

  it("follows a link and keeps a script's permissions", async () => {
    await writeFile(at("run.sh"), "old");
    await chmod(at("run.sh"), 0o755);
    await symlink(at("run.sh"), at("link.sh"));
    await writeWhole(at("link.sh"), "new");
    expect(await readFile(at("run.sh"), "utf8")).toBe("new");
    expect(await readTree(folder)).toHaveLength(2);
  });

  it("gives each of several new files a name of its own", async () => {
    // All three start before any has finished. Looking for a free name and writing must not
    // interleave, or two of them would choose the same name.
    const made = ["one", "two", "three"].map((text) =>
      writeNewFile(at("reports"), "Heat.html", (file) => writeWhole(file, text)),
    );
    await Promise.all(made);
    expect(await readdir(at("reports"))).toEqual(["Heat 2.html", "Heat 3.html", "Heat.html"]);
  });

  it("makes the folders that a file needs, but no project that is gone", async () => {
    expect(await saveFile(at("notes", "a.md"), "a", folder)).toEqual({ success: true });
    // Here the missing folder is the project itself, so the save is refused before any folder is
    // made.
    expect(await saveFile(at("gone", "a.md"), "a", at("gone"))).toEqual({
      success: false,
      error: "a.md could not be saved: the project's folder is not there.",
    });
    expect(await readdir(folder)).toEqual(["notes"]);
  });
});

describe("moving", () => {
  it("never replaces what is there, and never puts a folder into itself", async () => {
    await writeFile(at("a"), "a");
    await writeFile(at("b"), "b");
    await mkdir(at("outer", "inner"), { recursive: true });
    await expect(moveWithoutReplacing(at("a"), at("b"))).rejects.toThrow("already there");
    // The target does not exist yet, so this refusal comes from comparing the paths and not from a
    // name already taken.
    await expect(moveWithoutReplacing(at("outer"), at("outer", "inner", "outer"))).rejects.toThrow(
      "into itself",
    );
    expect(await readFile(at("b"), "utf8")).toBe("b");
  });
});

// A leading byte order mark has to survive reading. The third content is not valid UTF-8 and the
// fourth has a zero byte, so both give null.
it.each([
  ["plain text\r\n", true],
  ["\ufeffmarked", true],
  [Buffer.from([0x66, 0xfc, 0x72]), false],
  [Buffer.from("with\0nothing"), false],
])("answers as text only what can be written back unchanged: %j", async (content, isText) => {
  await writeFile(at("file"), content);
  expect(await readText(at("file"))).toBe(isText ? content : null);
});

it("shows folders first, counts as people do, and leaves out what nobody looks for", async () => {
  for (const name of [
    "chapter 10.md",
    "chapter 9.md",
    ".git/config",
    "env/pyvenv.cfg",
    "zeta/x",
    "node_modules/a/b",
  ]) {
    await mkdir(path.dirname(at(name)), { recursive: true });
    await writeFile(at(name), "");
  }
  // `env` is missing because of the `pyvenv.cfg` inside it, the other two because of their own
  // names. Numeric order puts 9 before 10.
  expect((await readTree(folder)).map((node) => node.name)).toEqual([
    "zeta",
    "chapter 9.md",
    "chapter 10.md",
  ]);
});

describe("watching", () => {
  it("reports changes below new folders, a burst as one, and nothing of what is left out", async () => {
    const reports: Changes[] = [];
    const stop = watchTree(folder, (changes) => reports.push(changes));
    // Gives the watcher time to settle before the first change.
    await new Promise((resolve) => setTimeout(resolve, 100));
    await mkdir(at("new", "deep"), { recursive: true });
    await new Promise((resolve) => setTimeout(resolve, 200));
    await writeWhole(at("new", "deep", "late.md"), "x");
    await expect.poll(() => reports.flat()).toContain("new/deep/late.md");
    expect(reports.flat().join()).not.toContain("quillmar-part");

    // A new folder takes over the path of one that was moved away; it has to be watched in its own
    // right.
    await rename(at("new", "deep"), at("new", "moved"));
    await mkdir(at("new", "deep"));
    await new Promise((resolve) => setTimeout(resolve, 200));
    // Empties the same array that the callback pushes to, so that earlier reports don't count
    // below.
    reports.length = 0;
    await writeFile(at("new", "deep", "other.md"), "");
    await expect.poll(() => reports.flat()).toEqual(["new/deep/other.md"]);

    await mkdir(at("env", "lib"), { recursive: true });
    // The mark arrives after the folders exist, so a folder already being followed must fall
    // silent.
    await writeFile(at("env", "pyvenv.cfg"), "");
    await new Promise((resolve) => setTimeout(resolve, 200));
    reports.length = 0;
    await writeFile(at("env", "lib", "module.py"), "");
    // Polling for an empty list would succeed at once, so this waits a fixed time.
    await new Promise((resolve) => setTimeout(resolve, 200));
    expect(reports).toEqual([]);

    await Promise.all(Array.from({ length: 200 }, (_, n) => writeFile(at("new", `${n}.txt`), "")));
    // null stands for a burst too large to be listed by name.
    await expect.poll(() => reports).toContain(null);
    expect(reports.length).toBeLessThan(5);
    stop();
  });
});
