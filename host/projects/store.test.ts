/*
 * Checks what the project store does with a list file it cannot use: reading rejects, while the
 * next put keeps the old text under another name and starts a new list.
 */
import { mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { expect, it } from "vitest";
import { openHome } from "../home";
import { projectStore } from "./store";

// JSON that breaks off, JSON that is no list, and a list whose entry is no record.
it.each(["{half", '"text"', "[null]"])(
  "keeps a damaged list beside and begins a new one: %s",
  async (text) => {
    const folder = await mkdtemp(path.join(tmpdir(), "quillmar-projects-"));
    const store = projectStore(await openHome(folder));
    await writeFile(path.join(folder, "projects.json"), text);
    await expect(store.all()).rejects.toThrow("damaged");
    const record = { id: "a", name: "A", status: "active", last_path: "/a", created_at: 1, updated_at: 1 };
    expect(await store.put(record)).toBe(true);
    expect(await store.all()).toEqual([record]);
    const kept = (await readdir(folder)).find((name) => name.includes("damaged"));
    expect(await readFile(path.join(folder, kept ?? ""), "utf8")).toBe(text);
    await rm(folder, { recursive: true });
  },
);
