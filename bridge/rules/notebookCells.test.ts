/*
 * Checks the rules for a notebook's section list on small lists written as text. One helper builds
 * cells from such a text, the other prints a result as ordinals and ids, so order and numbering
 * are compared together. Moves run on a seven-cell notebook; inserting, merging, deleting and
 * renaming run mostly on a two-cell one. Both lists are shared between checks, which relies on the
 * rules returning new lists and not altering their input.
 */
import { describe, expect, it } from "vitest";
import type { NotebookCell, SectionLevel } from "../notebooks";
import { checkCellMove, deleteCell, insertCell, mergeCell, renameCell, reorderCell } from "./notebookCells";

/** "intro:none A:section a1:subsection" → the sections in that order. */
function cells(text: string): NotebookCell[] {
  // As the third entry, "a1:subsection" becomes ordinal 3 with the title "a1"; a level of "none"
  // gives a null title.
  return text.split(" ").map((entry, index) => {
    const [id = "", level] = entry.split(":");
    const title = level === "none" ? null : id;
    return { id, ordinal: index + 1, title, level: level as SectionLevel, collapsed: false };
  });
}

function shown(list: NotebookCell[] | undefined): string | undefined {
  return list?.map((cell) => `${cell.ordinal}${cell.id}`).join(" ");
}

const paper = cells("intro:none A:section a1:subsection a2:subsection B:section b1:subsection refs:none");

describe("moving a section", () => {
  // A before null is refused because the nearest cell ranked above it changes: "intro" where it
  // stands, "refs" at the end, as both have rank −1. Before "refs" it is still "intro", so that
  // move passes.
  it.each([
    ["A", "refs", "intro B b1 A a1 a2 refs"],
    ["B", "A", "intro B b1 A a1 a2 refs"],
    ["a2", "a1", "intro A a2 a1 B b1 refs"],
    ["B", "B", "cannot be dropped inside itself"],
    ["A", "a2", "cannot be dropped inside itself"],
    ["a1", "b1", "Moving a1 there would make it part of a different section"],
    ["A", null, "Moving A there would make it part of a different section"],
    ["intro", null, "stay where they are"],
    ["A", "gone", "no longer there"],
    ["gone", null, "not in this notebook"],
  ])("%s before %s: %s", (id, before, expected) => {
    const move = checkCellMove(paper, id, before);
    expect(move.ok ? move.order.join(" ") : move.reason).toContain(expected);
  });

  it("says when nothing changes, and refuses in words", () => {
    // The group A, a1, a2 already ends right before B, so the order comes out the same.
    expect(reorderCell(paper, "A", "B")).toEqual({ success: true, cells: paper, changed: false });
    expect(reorderCell(paper, "intro", null)).toMatchObject({ success: false, refused: true });
    expect(reorderCell(cells("A:section B:section"), "B", "A")).toMatchObject({
      moved: ["B"],
      changed: true,
    });
  });
});

describe("the list of sections", () => {
  // B has no heading level, which lets the renaming check see it raised to "section".
  const two = cells("A:section B:none");

  it("takes a new one first, or after another", () => {
    expect(shown(insertCell(two, { id: "N" }).cells)).toBe("1N 2A 3B");
    expect(shown(insertCell(two, { id: "N" }, "A").cells)).toBe("1A 2N 3B");
    expect(insertCell(two, { id: "N" }, "gone")).toMatchObject({ error: "That cell is no longer there." });
  });

  it("merges into the one before, the first into the next, the last never", () => {
    // B goes into its predecessor. A has none, so it goes into B, which is then renumbered to 1.
    expect(mergeCell(two, "B")).toMatchObject({ mergedIntoId: "A" });
    expect(mergeCell(two, "A")).toMatchObject({ mergedIntoId: "B", cells: [{ id: "B", ordinal: 1 }] });
    expect(mergeCell(cells("A:none"), "A").success).toBe(false);
    expect(deleteCell(cells("A:none"), "A").success).toBe(false);
    expect(shown(deleteCell(two, "A").cells)).toBe("1B");
  });

  it("makes a heading of what gets a name", () => {
    expect(renameCell(two, "B", " Results ")).toMatchObject({
      level: "section",
      cells: [{}, { title: "Results", level: "section" }],
    });
    expect(renameCell(two, "B", "  ")).toMatchObject({ error: "A cell needs a name." });
  });
});
