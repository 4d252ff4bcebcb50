/*
 * Checks what happens to notebook files as they are read and written. The first group feeds single
 * objects to the picture stripping and compares content and count. The second reads whole files,
 * good and damaged, and checks the exact text of a written one, along with the comparison of
 * section lists.
 */
import { describe, expect, it } from "vitest";
import type { CanvasObject } from "../notebooks";
import { normalizeFileCells, notebookFileRecord, readNotebookFile, sameFileCells } from "./notebookFile";
import { stripUnembeddedPictures } from "./notebookPictures";

function object(type: string, content: object, id = type): CanvasObject {
  return {
    id,
    type,
    x: 0,
    y: 0,
    width: 1,
    height: 1,
    zIndex: 1,
    content: { ...content },
    isEditing: false,
    createdAt: 1,
  };
}

describe("pictures that a file names but does not hold", () => {
  // The last column counts what the walk removed. "C:" looks like an address scheme, so the
  // Windows path is removed and counted. "plots/a.png" does not look like a reference; its src is
  // blanked in the later marking step, which does not count.
  it.each([
    ["a Windows path", "image", { src: "C:\\plots\\a.png" }, { src: "", srcOmitted: true }, 1],
    ["a relative path", "image", { src: "plots/a.png" }, { src: "", srcOmitted: true }, 0],
    [
      "an embedded one",
      "image",
      { src: " DATA:image/png;base64,AA" },
      { src: " DATA:image/png;base64,AA" },
      0,
    ],
    ["a Markdown one", "paragraph", { text: "see ![plot](a.png)" }, { text: "see [plot](a.png)" }, 1],
    [
      "figures of a run",
      "code_cell",
      { plots: ["data:a", "/tmp/b.png", { src: "data:c" }] },
      { plots: ["data:a", { src: "data:c" }] },
      1,
    ],
    [
      "a preview's icon",
      "link",
      { preview: { title: "T", favicon: "https://a.org/i.png" } },
      { preview: { title: "T" }, previewFetched: true },
      1,
    ],
  ])("%s", (_name, type, content, expected, removed) => {
    const stripped = stripUnembeddedPictures([object(type, content)]);
    expect(stripped.objects[0]?.content).toEqual(expected);
    expect(stripped.removedPictures).toBe(removed);
  });

  it("leave everything else the same value", () => {
    const text = object("paragraph", { text: "plain", nested: { list: [1, { a: "b" }] } });
    // Identity, not equality: callers can tell from it that nothing was removed.
    expect(stripUnembeddedPictures([text]).objects[0]).toBe(text);
  });
});

describe("a notebook file from elsewhere", () => {
  it("is read with its sections, and says how many pictures are missing", () => {
    // One cell survives: the unknown level becomes "none", the second repeats an id and the third
    // has none.
    const cells = [{ id: "a", level: "poem" }, { id: "a", title: "Again" }, { title: "No id" }];
    const text = JSON.stringify({
      updated_at: "today",
      objects: [object("image", { src: "/a.png" })],
      cells,
    });
    expect(readNotebookFile(new TextEncoder().encode(text))).toMatchObject({
      ok: true,
      missingPictures: 1,
      notebook: {
        id: null,
        title: "Untitled Notebook",
        updated_at: 0,
        cells: [{ id: "a", title: null, level: "none" }],
      },
    });
  });

  // "{" fails in the JSON parser, "[]" parses but is no record, and the third has no list of
  // objects.
  it.each([
    ["{", "This file is not a notebook (it could not be read)."],
    ["[]", "This file is not a notebook."],
    ['{"title": "A"}', "This file is not a notebook."],
    [
      '{"objects": [{"id": "", "type": "sketch"}]}',
      "This notebook is damaged: something on its pages has no id.",
    ],
  ])("%s is refused", (text, error) => {
    expect(readNotebookFile(text)).toEqual({ ok: false, error });
  });

  it("is written with what a notebook has, and no more", () => {
    // The empty projectId and the empty section list must leave no key behind, and the empty title
    // gets the default. Comparing the text fixes the order of the keys too.
    const record = notebookFileRecord({ id: "n", projectId: "", title: "", updated_at: 5, objects: [] }, []);
    expect(JSON.stringify(record)).toBe(
      '{"id":"n","title":"Untitled Notebook","version":"2.0","updated_at":5,"objects":[]}',
    );
  });

  it("has the same sections when only what the file does not keep differs", () => {
    // Both sides are normalized before they are compared, which drops the collapsed state.
    const cell = { id: "a", title: "A", level: "part" };
    expect(sameFileCells([{ ...cell, collapsed: true }], [cell])).toBe(true);
    expect(normalizeFileCells("none")).toEqual([]);
  });
});
