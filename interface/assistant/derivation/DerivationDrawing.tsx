/*
 * Draws a derivation as one SVG: curved arrows first, then a focusable box for each step over
 * them. Positions come from the layout as box middles, so arrows and boxes both offset them by
 * half of BOX. The drawing keeps no state of its own; the chosen step, the suspects and the
 * cleared steps come in as props, and a click or key press goes back through onChoose. Once
 * suspects are asked for, whatever is not part of the answer fades.
 */
import { useId, useMemo } from "react";
import type { DerivationGraph, DerivationNode } from "../../../bridge/assistant";
import { stepStatusText, type Suspect } from "./graph";
import { layoutDerivation } from "./layout";
import { cutText, stepKind } from "./names";

const BOX = { width: 164, height: 50 };
/**
 * Column and row steps must stay larger than BOX: 184 against 164 leaves 20 between neighbours,
 * and 86 against 50 leaves 36 between layers for the arrow and its mark.
 */
const COLUMN = 184;
const ROW = 86;

const EDGE_MARKS: Record<string, string> = {
  substitute: "subst.",
  identity: "id.",
  approximation: "≈",
  limit: "lim",
  choice: "choice",
  ansatz: "ansatz",
};
const GREY = "#a8a29e";
const AMBER = "#d97706";
const OUTLINES: Record<string, string> = {
  PASS: "#059669",
  UNPROVEN: AMBER,
  FAIL: "#dc2626",
  ERROR: "#f87171",
};
const SAGE = "#8ba393";
/**
 * Indexed by suspect rank, 0 to 4, as is BADGES below, so both need an entry for each rank the
 * ranking can give.
 */
const SUSPICION = ["#dc2626", "#d97706", "#f59e0b", "#f59e0b", "#57534e"];
const BADGES = ["#dc2626", "#d97706", "#d97706", "#d97706", "#57534e"];

interface DrawingProps {
  graph: DerivationGraph;
  chosen: number | null;
  /** By step, in the order of suspicion. */
  suspects: Map<number, Suspect>;
  cleared: Set<number>;
  /** Whether the suspects were asked for; the other steps then stand back. */
  isAsked: boolean;
  onChoose(id: number): void;
}

export function DerivationDrawing({ graph, chosen, suspects, cleared, isAsked, onChoose }: DrawingProps) {
  // An SVG marker is found by an id that counts for the whole page, and the same map can be drawn
  // twice at once, in the card and in its dialog. A fresh id ties the arrows to their own
  // drawing's marker.
  const arrow = useId();
  const { width, height, places } = useMemo(() => layoutDerivation(graph, COLUMN, ROW), [graph]);
  // A Map keeps insertion order, so a step's index here plus one is the number on its badge. A
  // step that is no suspect gets 0, which is not shown because the badge needs a suspect.
  const order = [...suspects.keys()];
  // An arrow counts as lit only when the steps at both its ends are.
  const isLit = (id: number): boolean => !isAsked || id === chosen || suspects.has(id) || cleared.has(id);
  return (
    <svg width={width} height={height} role="group" aria-label="Derivation map" className="mx-auto block">
      <defs>
        <marker id={arrow} viewBox="0 0 8 8" refX={7} refY={4} markerWidth={6} markerHeight={6} orient="auto">
          <path d="M0 0 8 4 0 8z" fill="context-stroke" />
        </marker>
      </defs>
      {graph.edges.map(({ from, to, via, implicit }) => {
        const [start, end] = [places.get(from), places.get(to)];
        // An edge that names a step without a place is left out instead of breaking the drawing.
        if (!start || !end) return null;
        const top = start.y + BOX.height / 2;
        // From the lower edge of one box to just short of the next: with middles at 59 and 145,
        // top is 84, bottom 118, and the curve bends around 101.
        const bottom = end.y - BOX.height / 2 - 2;
        const middle = (top + bottom) / 2;
        const isApproximate = via === "approximation";
        return (
          <g key={`${from}-${to}`} opacity={isLit(from) && isLit(to) ? 1 : 0.2}>
            <path
              d={`M${start.x} ${top}C${start.x} ${middle} ${end.x} ${middle} ${end.x} ${bottom}`}
              fill="none"
              stroke={isApproximate ? AMBER : implicit ? "#d6d3d1" : GREY}
              strokeWidth={1.4}
              strokeDasharray={implicit ? "4 4" : undefined}
              markerEnd={`url(#${arrow})`}
            />
            <text
              x={(start.x + end.x) / 2 + 6}
              y={middle + 4}
              fontSize={10}
              fill={isApproximate ? AMBER : "#78716c"}
            >
              {EDGE_MARKS[via ?? ""]}
            </text>
          </g>
        );
      })}
      {graph.nodes.map((node) => {
        const place = places.get(node.id);
        return (
          place && (
            <StepBox
              key={node.id}
              node={node}
              place={place}
              isChosen={node.id === chosen}
              isLit={isLit(node.id)}
              suspect={suspects.get(node.id)}
              number={order.indexOf(node.id) + 1}
              isCleared={cleared.has(node.id)}
              onChoose={() => onChoose(node.id)}
            />
          )
        );
      })}
    </svg>
  );
}

function outlineOf(node: DerivationNode, suspect: Suspect | undefined): string {
  // Suspicion outranks the step's own status, so while suspects are shown the outline tells the
  // rank.
  if (suspect) return SUSPICION[suspect.rank] ?? GREY;
  // A given step has no check to colour it by, except an identity, which keeps the colour of its
  // status. A status without an entry, such as an empty one, falls back to grey.
  return node.base && node.kind !== "identity" ? SAGE : (OUTLINES[node.status] ?? GREY);
}

const CHECK_MARKS: Record<string, string> = { PASS: "✓", FAIL: "✗" };

/** The second line of a box: what kind of step it is, its equation, and how its checks went. */
function secondLine(node: DerivationNode): string {
  const equation = node.equations?.[0];
  const checks = (node.checks ?? []).map(({ label, status }) => {
    // Keeps only what stands in parentheses at the very end of a label: "series (order 2)" becomes
    // "order 2", and a label without them stays whole.
    const short = /\(([^()]*)\)$/.exec(label)?.[1] ?? label;
    return `${short} ${CHECK_MARKS[status] ?? "?"}`;
  });
  // Missing parts drop out before joining, so no stray separators remain. Equation 3 with one
  // passed check gives the kind, then "(3)", then "order 2 ✓".
  return [stepKind(node), equation && `(${equation})`, ...checks].filter(Boolean).join(" · ");
}

function StepBox({
  node,
  place,
  isChosen,
  isLit,
  suspect,
  number,
  isCleared,
  onChoose,
}: {
  node: DerivationNode;
  place: { x: number; y: number };
  isChosen: boolean;
  isLit: boolean;
  suspect: Suspect | undefined;
  number: number;
  isCleared: boolean;
  onChoose(): void;
}) {
  const { width, height } = BOX;
  return (
    <g
      role="button"
      tabIndex={0}
      aria-pressed={isChosen}
      aria-label={`${node.label} — ${stepStatusText(node)}`}
      transform={`translate(${place.x - width / 2} ${place.y - height / 2})`}
      opacity={isLit ? 1 : 0.25}
      onClick={onChoose}
      onKeyDown={(event) => {
        // An SVG group has no key handling like a real button's. Other keys, such as Tab, pass
        // through so that focus can move on.
        if (event.key !== "Enter" && event.key !== " ") return;
        // Otherwise the space bar would also scroll the page.
        event.preventDefault();
        onChoose();
      }}
    >
      <title>{`${node.label} — ${stepStatusText(node)}`}</title>
      <rect
        width={width}
        height={height}
        rx={node.base ? 4 : 10}
        fill={node.base ? "#f1f5f1" : "#ffffff"}
        stroke={outlineOf(node, suspect)}
        strokeWidth={isChosen || suspect ? 2.4 : 1.4}
        strokeDasharray={node.kind === "assumption" ? "5 3" : undefined}
      />
      {/* Cuts what a wide typeface would write over the edge. */}
      <svg x={10} width={width - 16} height={height}>
        <text y={20} fontSize={11} fontWeight={500} fill="#1b1917">
          {cutText(node.label, 25)}
        </text>
        <text y={37} fontSize={9.5} fill="#79736a">
          {cutText(secondLine(node), 30)}
        </text>
      </svg>
      {suspect && (
        <g transform={`translate(${width - 9} -7)`}>
          <circle r={9} fill={BADGES[suspect.rank]} />
          <text textAnchor="middle" y={3.5} fontSize={10} fontWeight={600} fill="#ffffff">
            {number}
          </text>
        </g>
      )}
      {isCleared && (
        <text x={width - 14} y={14} fontSize={12} fontWeight={700} fill="#059669">
          ✓
        </text>
      )}
    </g>
  );
}
