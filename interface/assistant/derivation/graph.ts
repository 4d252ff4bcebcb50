/*
 * Walks a derivation graph from a step to what it rests on and sorts what it finds into suspects
 * and cleared steps. Each candidate is judged by itself from its status, its checks and the way it
 * was derived, and the verdicts are then ordered by rank. The card, the map and the step details
 * take their visibility, ranking and status text from here. The graph is only read, never changed.
 */
import type { DerivationGraph, DerivationNode } from "../../../bridge/assistant";

/** Reads the graph of an answer's derivation: what a step rests on, and what could be wrong with it. */

const STEPS_WORTH_OPENING = 3;

export function derivationVisibility(graph: DerivationGraph | undefined): "none" | "open" | "collapsed" {
  // A single step or a graph without links has nothing to draw.
  if (!graph || graph.nodes.length < 2 || graph.edges.length === 0) return "none";
  const { base, results } = graph.counts;
  return base >= 1 && results >= STEPS_WORTH_OPENING ? "open" : "collapsed";
}

/** Every step upstream of this one, the nearest first. */
export function ancestorsOf(graph: DerivationGraph, id: number): number[] {
  const nodes = nodesById(graph);
  // Starting with the step itself keeps it out of its own ancestors, even if the parents form a
  // loop.
  const seen = new Set([id]);
  const found: number[] = [];
  const queue = [...(nodes.get(id)?.parents ?? [])];
  // The loop also visits what is pushed while it runs, which makes this a breadth-first walk. If 5
  // rests on 4, 4 on 2 and 3, and 3 on 1, the result is 4, 2, 3, 1.
  for (const next of queue) {
    const node = nodes.get(next);
    // Skips parents that the graph lacks and steps reached before by another path.
    if (!node || seen.has(next)) continue;
    seen.add(next);
    found.push(next);
    queue.push(...node.parents);
  }
  return found;
}

export function nodesById(graph: DerivationGraph): Map<number, DerivationNode> {
  return new Map(graph.nodes.map((node) => [node.id, node]));
}

export interface Suspect {
  id: number;
  /** From 0, the most suspicious, to 4. */
  rank: number;
  reason: string;
}

interface Judgement {
  /** Null clears the step. */
  rank: number | null;
  reason: string;
}

/**
 * What could be wrong with a step. With `mismatch` its own algebra is beyond doubt, and only what it
 * rests on is looked at.
 */
export function rankSuspects(
  graph: DerivationGraph,
  id: number,
  mismatch: boolean,
): { suspects: Suspect[]; cleared: { id: number; reason: string }[] } {
  const nodes = nodesById(graph);
  const candidates = [...(mismatch ? [] : [id]), ...ancestorsOf(graph, id)];
  const suspects: Suspect[] = [];
  const cleared: { id: number; reason: string }[] = [];
  for (const candidate of candidates) {
    const node = nodes.get(candidate);
    if (!node) continue;
    const { rank, reason } = judge(node);
    if (rank === null) cleared.push({ id: candidate, reason });
    else suspects.push({ id: candidate, rank, reason });
  }
  // Suspects of equal rank go by id, so the order is stable; the cleared ones stay nearest first.
  return { suspects: suspects.sort((a, b) => a.rank - b.rank || a.id - b.id), cleared };
}

/**
 * The first test that matches decides, so the order matters: a chosen branch is suspect even when
 * its status is PASS, and an unproven approximation ranks 1, not 3.
 */
function judge(node: DerivationNode): Judgement {
  const { status, via } = node;
  if (status === "FAIL") return { rank: 0, reason: "SymPy found this step false" };
  if (status === "ERROR") return { rank: 0, reason: "the check of this step crashed" };
  // One failed check is enough for rank 0, whatever the status of the step as a whole says.
  const failed = node.checks?.find((check) => check.status === "FAIL" || check.status === "ERROR");
  if (failed) return { rank: 0, reason: `${failed.label}: ${failed.status}` };
  if (status === "UNPROVEN") {
    return { rank: 1, reason: "the numerics agree but SymPy could not close it" };
  }
  if (via === "choice") return { rank: 2, reason: "a branch was chosen here" };
  // Given steps are exempt, since they have no parent that could have been guessed.
  if (!node.base && node.implicit) {
    return { rank: 2, reason: "the step did not say what it came from; its parent is a guess" };
  }
  if (via === "approximation") {
    return status === "PASS"
      ? { rank: null, reason: "truncation checked to the stated order" }
      : { rank: 3, reason: "terms were dropped here, unchecked" };
  }
  if (node.base) return judgeBase(node);
  if (status === "PASS") return { rank: null, reason: "checked by SymPy" };
  return { rank: 4, reason: "recorded without a check" };
}

function judgeBase({ kind, label, status }: DerivationNode): Judgement {
  switch (kind) {
    case "assumption":
      // An assumption written as a strong inequality or a limit, like "v << c", ranks above a
      // plain one such as "m > 0".
      return { rank: /<<|>>|->/.test(label) ? 3 : 4, reason: "assumed, not derived" };
    case "identity":
      return status === "PASS"
        ? { rank: null, reason: "identity checked by SymPy" }
        : { rank: 4, reason: "identity only the numerics support" };
    case "theory":
      return { rank: 4, reason: "a theory invoked, not derived" };
    default:
      return { rank: 4, reason: `${kind}, taken as given` };
  }
}

export function stepStatusText({ base, kind, via, status }: DerivationNode): string {
  // Of the given steps only an identity can be checked, so for the others the status is not
  // consulted.
  if (base && kind !== "identity") return "taken as given, not checked";
  switch (status) {
    case "PASS":
      return via === "approximation" ? "truncation checked by SymPy" : "checked by SymPy";
    case "UNPROVEN":
      return "numerics agree; SymPy could not close it";
    case "FAIL":
      return "SymPy found this false";
    case "ERROR":
      return "the check crashed";
    default:
      return "recorded, no claim checked";
  }
}
