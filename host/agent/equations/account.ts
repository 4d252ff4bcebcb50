import path from "node:path";
import type { DerivationGraph, EquationProvenance, TurnAnswer, TurnRequest } from "../../../bridge/assistant";
import { labelledEquations } from "../../../bridge/rules/equations";
import type { Page } from "../../family";
import { run } from "../../processes";
import { environmentsOf } from "../../python";
import { applicationRoot } from "../../root";

export type Accounts = Pick<TurnAnswer, "equationProvenance" | "derivationGraph">;

/** One equality as the checker answers it. */
interface Link {
  /** As the model wrote them. */
  left: string;
  right: string;
  /** Empty when it says nothing either way. */
  status: "PASS" | "UNPROVEN" | "FAIL" | "";
  note: string;
}

const TIME = 10_000;
/** An equation within a line. Where it puts a condition on quantities, steps need not hold without it. */
const WITHIN_LINE = /(?<!\$)\$([^$\n]+=[^$\n]+)\$(?!\$)|\\\((.+?=.+?)\\\)/g;

/**
 * What the computer algebra system finds about the display equations of an answer. Equations that it
 * cannot read, and those that merely define something, stay unaccounted for.
 */
export async function accountForEquations(
  page: Pick<Page, "home">,
  { projectId, turn }: Pick<TurnRequest, "projectId" | "turn">,
  answer: string,
  signal: AbortSignal,
): Promise<Accounts> {
  if (turn === undefined) return {};
  const equations = labelledEquations(answer, turn);
  if (equations.length === 0) return {};
  const found = await environmentsOf(page.home).program(projectId || "default-project");
  if (!found) return {};
  const script = path.join(applicationRoot, "host", "agent", "equations", "check.py");
  const input = JSON.stringify({
    equations: equations.map((equation) => equation.source),
    others: Array.from(answer.matchAll(WITHIN_LINE), ([, dollars, brackets]) => dollars ?? brackets),
  });
  const result = await run(found.program, ["-EsB", script], { input, timeout: TIME, signal });
  // A last line without an end was cut off.
  const lines = result.stdout.split("\n").slice(0, -1);
  const chains = equations.map(({ label }, index) => ({
    label,
    links: JSON.parse(lines[index] ?? "[]") as Link[],
  }));
  return {
    equationProvenance: Object.fromEntries(chains.map(({ label, links }) => [label, provenanceOf(links)])),
    ...graphOf(chains),
  };
}

/**
 * An equation is as good as its weakest equality. A first one that nothing can be said about defines what
 * the others then work out.
 */
export function provenanceOf(links: readonly Link[]): EquationProvenance {
  const [first, ...steps] = links;
  const isDefined = first?.status === "" && steps.length > 0;
  const judged = isDefined ? steps : links;
  const weakest = (["FAIL", "", "UNPROVEN", "PASS"] as const)
    .map((status) => judged.find((link) => link.status === status))
    .find((link) => link !== undefined);
  if (!weakest?.status) return { kind: "unaccounted", status: "", note: weakest?.note };
  const note = [isDefined && "The first equality is taken as a definition.", weakest.note];
  return { kind: "derived", status: weakest.status, note: note.filter(Boolean).join(" ") };
}

/** Equalities that follow each other are a derivation; a single one is only a statement. */
export function graphOf(chains: readonly { label: string; links: readonly Link[] }[]): {
  derivationGraph?: DerivationGraph;
} {
  const nodes: DerivationGraph["nodes"] = [];
  const edges: DerivationGraph["edges"] = [];
  for (const { label, links } of chains) {
    if (links.filter((link) => link.status !== "").length < 2) continue;
    for (const [index, link] of links.entries()) {
      if (link.status === "") continue;
      const before = index > 0 && links[index - 1]?.status !== "" ? nodes.at(-1) : undefined;
      const parent =
        before ??
        addNode(nodes, {
          label: plainText(link.left),
          latex: link.left,
          base: true,
          kind: "premise",
          equations: [label],
        });
      const node = addNode(nodes, {
        label: plainText(link.right),
        latex: link.right,
        kind: "",
        via: "algebra",
        status: link.status,
        note: link.note || undefined,
        equations: [label],
      });
      node.parents.push(parent.id);
      parent.children.push(node.id);
      edges.push({ from: parent.id, to: node.id, via: "algebra" });
    }
  }
  if (edges.length === 0) return {};
  const base = nodes.filter((node) => node.base).length;
  const failed = nodes.filter((node) => node.status === "FAIL").length;
  const counts = { results: nodes.length - base, base, approximations: 0, failed, implicit: 0 };
  return { derivationGraph: { nodes, edges, counts } };
}

/** A formula in a few letters, for the boxes of the map. */
function plainText(latex: string): string {
  const grouped = (text: string): string => (/[\s+*/-]/.test(text.trim()) ? `(${text.trim()})` : text.trim());
  let text = latex;
  for (let inner = ""; inner !== text;) {
    inner = text;
    text = text
      .replace(
        /\\[dt]?frac\s*\{([^{}]*)\}\s*\{([^{}]*)\}/,
        (_, a: string, b: string) => `${grouped(a)}/${grouped(b)}`,
      )
      .replace(/\\sqrt\s*\{([^{}]*)\}/, "√($1)");
  }
  return text
    .replace(/\\(?:cdot|times)\b/g, "·")
    .replace(/[\\{}]/g, "")
    .replace(/\s+/g, " ")
    .trim();
}

type Node = DerivationGraph["nodes"][number];

function addNode(nodes: Node[], fields: Partial<Node> & Pick<Node, "label" | "kind">): Node {
  const node: Node = { id: nodes.length + 1, status: "", parents: [], children: [], ...fields };
  nodes.push(node);
  return node;
}
