/*
 * Checks how sections are stacked and how blocks pass between section form and page form. The
 * tests share three sections: a plain one, a nested one and a collapsed one.
 */
import { expect, it } from "vitest";
import { layoutCells, normalizeCells, type NotebookLayout } from "./cells";
import { listToPage, listToSections } from "./pageForm";
import { block } from "./testObjects";

const cells = normalizeCells([
  { id: "a", ordinal: 1, level: "section" },
  { id: "b", ordinal: 2, level: "subsection" },
  { id: "c", ordinal: 3, level: "section", collapsed: true },
]);

it("stacks sections by what they hold", () => {
  const objects = [block("low", { cellId: "b", y: 400 }), block("hidden", { y: 900, hidden: true })];
  const layout = layoutCells(cells, objects, "a");
  // The active "a" gets 220 + 600, as its hidden block adds nothing. "b" gets 400 + 100 + 48, and
  // the collapsed "c" starts at 860 + 588.
  expect(layout?.cells.map(({ top, bodyHeight, depth }) => [top, bodyHeight, depth])).toEqual([
    [0, 820, 0],
    [860, 548, 1],
    [1448, 0, 0],
  ]);
  expect(layoutCells([], objects, null)).toBeNull();
});

it("shows objects whose section is gone in the last one", () => {
  const layout = layoutCells(cells, [block("lost", { cellId: "x" })], null) as NotebookLayout;
  expect(layout.orphaned).toEqual(["lost"]);
  const [onPage] = listToPage([block("lost", { cellId: "x", y: 5 })], layout);
  // Two empty sections of 260 put the header of "c" at 520 and its body at 560, so the block lands
  // at 565.
  expect(onPage?.y).toBe((layout.cells[2]?.bodyTop ?? 0) + 5);
});

it("keeps a block in its section unless it is moved up or down", () => {
  const stored = [
    block("still", { y: 10 }),
    block("sideways", { y: 20, cellId: "a" }),
    block("down", { y: 30 }),
  ];
  const layout = layoutCells(cells, stored, null);
  const byId = new Map(stored.map((object) => [object.id, object]));
  const [still, sideways, down] = listToPage(stored, layout);
  if (!still || !sideways || !down) throw new Error("Three blocks were expected.");
  const result = listToSections([still, { ...sideways, x: 3 }, { ...down, y: 320 }], byId, layout);
  // `toBe` demands the very same object: an unchanged block is not copied.
  expect(result[0]).toBe(stored[0]);
  expect(result[1]).toMatchObject({ x: 3, y: 20, cellId: "a" });
  // The body of "b" begins at 300, so 320 on the page becomes 20 in it.
  expect(result[2]).toMatchObject({ y: 20, cellId: "b" });
});
