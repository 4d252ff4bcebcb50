/*
 * Runs `NotebookStore` on real files in a temporary folder that is made before each test and
 * removed after it. The usual path is that `begin` saves a notebook whole, `saveChange` sends a
 * change with the revision of the last answer, and `flush` brings it into the file. `onDisk` then
 * reads the file itself, while `idsOf` asks a store. A sudden end of the host is played by a
 * second store on the same home, with the first one left unflushed.
 */
import {
  appendFile,
  copyFile,
  mkdtemp,
  readdir,
  readFile,
  rename,
  rm,
  stat,
  symlink,
  writeFile,
} from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import type { CanvasObject } from "../../bridge/notebooks";
import { openHome, type Home } from "../home";
import { StaleNotebook } from "./faults";
import { NotebookStore } from "./store";

let folder = "";
let file = "";
let home: Home;
let store: NotebookStore;

beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "quillmar-notebooks-"));
  home = await openHome(path.join(folder, "home"));
  file = path.join(folder, "Notes.rnb");
  store = new NotebookStore(home);
});

afterEach(async () => {
  // Comes before the removal, so that no write of this store is still on its way into a folder
  // that is being deleted.
  await store.flush();
  await rm(folder, { recursive: true, force: true });
});

/**
 * `y` has a parameter of its own because tests use it to tell a moved object from an unmoved one.
 */
function stroke(id: string, y = 0, more: Partial<CanvasObject> = {}): CanvasObject {
  const content = { points: [[0, 0]] };
  return {
    id,
    type: "sketch",
    x: 0,
    y,
    width: 9,
    height: 9,
    zIndex: 1,
    content,
    isEditing: false,
    createdAt: 1,
    ...more,
  };
}

async function onDisk(at = file): Promise<{ id: string; objects: CanvasObject[] } & Record<string, unknown>> {
  return JSON.parse(await readFile(at, "utf8")) as never;
}

/**
 * Goes through a store, so it also sees changes that are in the journal but not yet in the file.
 * The defaults are evaluated at each call and thus follow the current test's variables.
 */
async function idsOf(from = store, at = file): Promise<string[]> {
  const { pages } = await from.load(at);
  const { objects } = JSON.parse(pages.currentText().toString()) as { objects: CanvasObject[] };
  return objects.map((object) => object.id);
}

/**
 * Returns the revision that the next `saveChange` has to name. It passes no `base`, also when a
 * test calls it a second time.
 */
async function begin(...ids: string[]): Promise<number> {
  const saved = await store.saveWhole(file, "nb_1", { title: "Notes", objects: ids.map((id) => stroke(id)) });
  return saved.revision;
}

/** The host ends without a word, and another one starts on the same home. */
function crash(): NotebookStore {
  // What the earlier store held in memory is out of reach here; the new one has only the files and
  // the journal to go by.
  return new NotebookStore(home);
}

describe("a change", () => {
  it("reaches the file in page order and leaves the rest of it alone", async () => {
    // The type `hologram` and the fields `theme` and `mood` play the part of things that this
    // program does not know and must still write back.
    const later = { id: "new", type: "hologram", depth: 3 };
    const section = { id: "c1", title: "One", level: "section", mood: "calm" };
    const written = {
      id: "nb_1",
      version: "2.3",
      theme: "night",
      objects: [stroke("a"), later],
      cells: [section],
    };
    await writeFile(file, JSON.stringify(written));
    const { revision } = await store.load(file);
    // `order` puts the new stroke `b` ahead of `new`. Without it a new object would come last.
    await store.saveChange(file, "nb_1", revision, {
      title: "Renamed",
      order: ["b", "new"],
      changed: [stroke("b")],
      removed: ["a"],
    });
    await store.flush();
    // `toMatchObject` allows further fields such as `updated_at`, but the list of objects has to
    // agree in length and order.
    expect(await onDisk()).toMatchObject({ ...written, title: "Renamed", objects: [stroke("b"), later] });
  });

  it("costs its own size, however long the notebook is", async () => {
    const ids = Array.from({ length: 5000 }, (_, index) => `s${index}`);
    const revision = await begin(...ids);
    await store.saveChange(file, "nb_1", revision, { changed: [stroke("last")] });
    const [journal] = (await readdir(home.path("notebooks"))).filter((name) => name.endsWith(".journal"));
    // The notebook has 5000 strokes and the change one, so a journal below 500 bytes shows that
    // only the change was written.
    expect((await stat(home.path("notebooks", journal ?? ""))).size).toBeLessThan(500);
    expect((await idsOf()).at(-1)).toBe("last");
  });

  it("keeps the content of what was only moved", async () => {
    const revision = await begin("a");
    const { content: _content, ...moved } = stroke("a", 90);
    await store.saveChange(file, "nb_1", revision, { changed: [moved] });
    await store.flush();
    // `y` comes from the change, the points from the object that was already there.
    expect((await onDisk()).objects).toEqual([stroke("a", 90)]);
  });

  it("is refused when another window has saved since, or when it forgets an object", async () => {
    const revision = await begin("a", "b");
    // `b` is neither in `order` nor in `removed`: two objects would be left and only one is named,
    // so the change does not fit.
    await expect(
      store.saveChange(file, "nb_1", revision, { order: ["a"], changed: [stroke("a", 5)] }),
    ).rejects.toThrow(StaleNotebook);
    // This save moves the revision on, so the next one is refused for its old number although `a`
    // is still there to remove.
    await store.saveChange(file, "nb_1", revision, { changed: [stroke("c")] });
    await expect(store.saveChange(file, "nb_1", revision, { removed: ["a"] })).rejects.toThrow(StaleNotebook);
    expect(await idsOf()).toEqual(["a", "b", "c"]);
  });

  it("survives the host's sudden end, and the page goes on where it was", async () => {
    const revision = await begin("a");
    const saved = await store.saveChange(file, "nb_1", revision, { changed: [stroke("b")] });
    const [journal] = (await readdir(home.path("notebooks"))).filter((name) => name.endsWith(".journal"));
    // An entry cut off in the middle. It has a line of its own, and the next entry starts with a
    // line break, so only this one is lost when the journal is read.
    await appendFile(home.path("notebooks", journal ?? ""), '\n{"revision": 9, "changed": [{"id": "ha');
    const next = crash();
    // The new store has to accept a revision that the old one gave out, which it can know only
    // from the disk.
    await next.saveChange(file, "nb_1", saved.revision, { changed: [stroke("c")] });
    expect(await idsOf(next)).toEqual(["a", "b", "c"]);
    // No page opens the notebook this time: `recover` and `flush` alone have to bring `b` and `c`
    // into the file.
    const third = crash();
    await third.recover();
    await third.flush();
    expect((await onDisk()).objects.map((object) => object.id)).toEqual(["a", "b", "c"]);
  });

  it("goes straight into the file when the home folder takes nothing more", async () => {
    const revision = await begin("a");
    const saved = await store.saveChange(file, "nb_1", revision, { changed: [stroke("b")] });
    const [journal = ""] = (await readdir(home.path("notebooks"))).filter((name) =>
      name.endsWith(".journal"),
    );
    // Clears the journal away, since the link below could not be made while a file has that name.
    await store.flush();
    // The link leads into a folder that does not exist, so opening the journal to append to it
    // fails.
    await symlink(path.join(folder, "missing", "journal"), path.join(home.path("notebooks"), journal));
    await store.saveChange(file, "nb_1", saved.revision, { changed: [stroke("c")] });
    // There is no `flush` before this, so the change must have been in the file when `saveChange`
    // answered.
    expect((await onDisk()).objects.map((object) => object.id)).toEqual(["a", "b", "c"]);
  });

  it("is laid over what another program wrote into the file meanwhile", async () => {
    const revision = await begin("a", "b");
    // The only pending change is `b` at 70. The other program then moves `a` to 40 and adds `x`,
    // and the flush must keep both instead of writing back the pages that the store had in memory.
    const saved = await store.saveChange(file, "nb_1", revision, { changed: [stroke("b", 70)] });
    await writeFile(
      file,
      JSON.stringify({ id: "nb_1", objects: [stroke("a", 40), stroke("b"), stroke("x")] }),
    );
    await store.flush();
    expect((await onDisk()).objects.map(({ id, y }) => [id, y])).toEqual([
      ["a", 40],
      ["b", 70],
      ["x", 0],
    ]);
    // Taking in the other program's work moves the revision on, so even an empty change with the
    // page's last number is refused.
    await expect(store.saveChange(file, "nb_1", saved.revision, {})).rejects.toThrow(StaleNotebook);
  });
});

describe("a file that cannot be used", () => {
  it.each([
    ["cut in half", '{"id": "nb_1", "objects": [{"id": "a", "ty', "could not be read"],
    ["from a newer version", '{"version": "3.0", "objects": []}', "newer version"],
    ["with a shared id", JSON.stringify({ objects: [stroke("a"), stroke("a")] }), "share an id"],
    ["that is something else", "[1, 2]", "not a notebook"],
  ])("%s is refused and left whole", async (_name, text, reason) => {
    await writeFile(file, text);
    await expect(store.load(file)).rejects.toThrow(reason);
    // A whole save would put an empty notebook in the file's place, so it has to be refused as
    // well.
    await expect(store.saveWhole(file, "nb_1", { title: "", objects: [] })).rejects.toThrow(reason);
    expect(await readFile(file, "utf8")).toBe(text);
  });
});

describe("a whole save", () => {
  it("keeps both of two objects that share an id", async () => {
    await begin("a", "a", "a");
    // For the third `a` the id `a_2` is taken too, so the count goes on to `a_3`.
    expect(await idsOf()).toEqual(["a", "a_2", "a_3"]);
  });

  it("brings back a notebook whose file was removed, with its sections", async () => {
    await begin("a");
    await store.changeCells("nb_1", () => ({
      cells: [{ id: "c1", ordinal: 1, title: "One", level: "section", collapsed: false }],
    }));
    await rm(file);
    await expect(store.load(file)).rejects.toThrow("no longer in its folder");
    // This save carries no sections, so the one found afterwards must come from what the store
    // still knew.
    await begin("a");
    expect(await onDisk()).toMatchObject({ cells: [{ id: "c1", title: "One", level: "section" }] });
  });

  it("comes through where another program has spoilt the file, which is kept beside", async () => {
    const base = await begin("a");
    await writeFile(file, "<<<<<<< HEAD");
    // A change needs readable pages to be laid over. The whole save below brings all its objects
    // along, so it can replace the spoilt text once that has been put aside.
    await expect(store.saveChange(file, "nb_1", base, {})).rejects.toThrow("could not be read");
    await store.saveWhole(file, "nb_1", { title: "", objects: [stroke("a"), stroke("b")], base });
    expect((await onDisk()).objects.map(({ id }) => id)).toEqual(["a", "b"]);
    expect(await readFile(path.join(folder, "Notes (damaged).rnb"), "utf8")).toBe("<<<<<<< HEAD");
  });

  it("does not replace another notebook that has taken the file's name", async () => {
    await begin("a");
    // The same path now holds another id, while `begin` saves as `nb_1`.
    await writeFile(file, JSON.stringify({ id: "nb_other", objects: [stroke("z")] }));
    await expect(begin("a", "b")).rejects.toThrow("Another notebook");
    expect(await idsOf()).toEqual(["z"]);
  });
});

describe("a notebook's identity", () => {
  it("stays with the file when it moves, with changes that were on their way", async () => {
    const revision = await begin("a");
    // Not flushed before the rename, so `b` has to find its way to the new path through the
    // notebook's id.
    await store.saveChange(file, "nb_1", revision, { changed: [stroke("b")] });
    const moved = path.join(folder, "Moved.rnb");
    await rename(file, moved);
    expect(await store.load(moved)).toMatchObject({ id: "nb_1" });
    expect(await idsOf(store, moved)).toEqual(["a", "b"]);
    // No section was ever made: the store answers with one for a notebook that has none.
    expect((await store.cells("nb_1")).cells).toHaveLength(1);
  });

  it("is a new one for a copy, so that both keep their own sections", async () => {
    await begin("a");
    const copy = path.join(folder, "Copy.rnb");
    await copyFile(file, copy);
    // The copy still says `nb_1` inside. Unlike after a move, the original is in its place, so the
    // copy is given another id.
    const { id } = await store.load(copy);
    expect(id).not.toBe("nb_1");
    const { cells } = await store.cells(id);
    // The objects of the copy name it so.
    expect(cells[0]?.id).toBe((await store.cells("nb_1")).cells[0]?.id);
    // Both notebooks have a cell with this id, so the collapsed state has to be kept for each
    // notebook separately.
    await store.collapse(id, cells[0]?.id ?? "", true);
    expect((await store.cells(id)).cells[0]?.collapsed).toBe(true);
    expect((await store.cells("nb_1")).cells[0]?.collapsed).toBe(false);
  });
});
