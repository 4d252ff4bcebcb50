/*
 * Turns the graph into coordinates in three passes: each step gets a layer, the steps within a
 * layer are ordered to stand near their parents, and rows and columns become the middles of boxes.
 * The same graph gives the same picture, because ties are broken by id. Sizes are passed in, so
 * the caller decides how much room a box has.
 */
import type { DerivationGraph, DerivationNode } from "../../../bridge/assistant";
import { nodesById } from "./graph";

const MARGIN = 16;

export interface DerivationLayout {
  width: number;
  height: number;
  /** The middle of each step's box. */
  places: Map<number, { x: number; y: number }>;
}

/** Puts steps in layers from what is given down to the results, near to what they come from. */
export function layoutDerivation(
  graph: DerivationGraph,
  columnWidth: number,
  rowHeight: number,
): DerivationLayout {
  // Layers are found in a single pass, so a parent needs a lower id than its children. One that
  // comes later has no layer yet and is not counted.
  const nodes = graph.nodes.toSorted((a, b) => a.id - b.id);
  const layers = orderLayers(nodes, layersOf(graph, nodes));
  const widest = Math.max(1, ...layers.map((layer) => layer.length));
  const places = new Map<number, { x: number; y: number }>();
  layers.forEach((layer, row) => {
    // Centres shorter layers. With 184 per column and a widest layer of 3, a lone step is shifted
    // by 184 to x = 292, half of the full width of 584.
    const offset = ((widest - layer.length) * columnWidth) / 2;
    layer.forEach((node, column) => {
      places.set(node.id, {
        x: MARGIN + offset + (column + 0.5) * columnWidth,
        y: MARGIN + (row + 0.5) * rowHeight,
      });
    });
  });
  return {
    width: widest * columnWidth + 2 * MARGIN,
    height: layers.length * rowHeight + 2 * MARGIN,
    places,
  };
}

function layersOf(graph: DerivationGraph, nodes: readonly DerivationNode[]): Map<number, number> {
  const layers = new Map<number, number>();
  for (const node of nodes) {
    const above = node.parents.flatMap((parent) => layers.get(parent) ?? []);
    // One below the lowest parent, so that arrows from parents point down; a step without known
    // parents starts at 0.
    layers.set(node.id, above.length === 0 ? 0 : Math.max(...above) + 1);
  }
  // What is given stands just above what first uses it.
  const known = nodesById(graph);
  for (const node of nodes) {
    if (node.parents.length > 0 || node.children.length === 0) continue;
    const below = node.children.map((child) => (known.has(child) ? (layers.get(child) ?? 1) : 1));
    // Children on layers 2 and 4 put a given step on layer 1. Without this it would stay at the
    // top, with long arrows across the map.
    layers.set(node.id, Math.max(0, Math.min(...below) - 1));
  }
  return layers;
}

function orderLayers(nodes: readonly DerivationNode[], layerOf: Map<number, number>): DerivationNode[][] {
  const count = nodes.length === 0 ? 0 : Math.max(...layerOf.values()) + 1;
  const layers = Array.from({ length: count }, (_, layer) =>
    nodes.filter((node) => layerOf.get(node.id) === layer),
  );
  const positions = new Map<number, number>();
  // Positions are fractions of a layer's length, so layers of different sizes compare: two steps
  // stand at 0.25 and 0.75, a single one at 0.5.
  const place = (layer: DerivationNode[]): void =>
    layer.forEach((node, index) => positions.set(node.id, (index + 0.5) / layer.length));
  layers.forEach(place);
  for (let sweep = 0; sweep < 2; sweep++) {
    layers.forEach((layer, row) => {
      if (row === 0) return;
      const weights = new Map(
        layer.map((node) => {
          const above = node.parents.filter((parent) => (layerOf.get(parent) ?? row) < row);
          const sum = above.reduce((total, parent) => total + (positions.get(parent) ?? 0), 0);
          // The mean of the parents above: 0.25 and 0.75 give 0.5. A step with none above keeps
          // its present position.
          return [node.id, above.length > 0 ? sum / above.length : (positions.get(node.id) ?? 0)];
        }),
      );
      layer.sort((a, b) => (weights.get(a.id) ?? 0) - (weights.get(b.id) ?? 0) || a.id - b.id);
      // Must follow the sort, since the next layer down is weighed by these new positions.
      place(layer);
    });
  }
  return layers;
}
