/*
 * Checks the ranking and the layout on one small graph of five steps: two given ones, an
 * approximation, an unproven step and a result that rests on them all.
 */
import { expect, it } from "vitest";
import type { DerivationGraph, DerivationNode } from "../../../bridge/assistant";
import { rankSuspects } from "./graph";
import { layoutDerivation } from "./layout";

const step = (id: number, parents: number[], fields: Partial<DerivationNode>): DerivationNode => ({
  id,
  label: `step ${id}`,
  kind: "",
  status: "PASS",
  parents,
  children: [],
  ...fields,
});
const nodes = [
  step(1, [], { base: true, kind: "assumption", label: "v << c", status: "" }),
  step(2, [], { base: true, kind: "theory", status: "" }),
  step(3, [1], { via: "approximation" }),
  step(4, [2, 3], { status: "UNPROVEN" }),
  step(5, [4], {}),
];
// Ids start at 1 and follow the order of the list, so parent 4 sits at index 3. A step added out
// of order would get the wrong children.
for (const node of nodes) for (const parent of node.parents) nodes[parent - 1]?.children.push(node.id);
const graph: DerivationGraph = {
  nodes,
  edges: [],
  counts: { results: 3, base: 2, approximations: 1, failed: 0, implicit: 0 },
};

it("ranks what a result rests on by how little it was checked", () => {
  const { suspects, cleared } = rankSuspects(graph, 5, false);
  // Step 4 is unproven, step 1 an assumption with "<<", step 2 a theory.
  expect(suspects.map(({ id, rank }) => [id, rank])).toEqual([
    [4, 1],
    [1, 3],
    [2, 4],
  ]);
  expect(cleared.map(({ id }) => id)).toEqual([5, 3]);
  expect(rankSuspects(graph, 5, true).cleared.map(({ id }) => id)).toEqual([3]);
});

it("draws what is given just above its first use", () => {
  const { places } = layoutDerivation(graph, 100, 100);
  // Rows are 100 high and the margin is 16, so middles at 66, 166 and 266 floor to rows 0, 1 and
  // 2.
  const rows = nodes.map((node) => Math.floor((places.get(node.id)?.y ?? 0) / 100));
  expect(rows).toEqual([0, 1, 1, 2, 3]);
});
