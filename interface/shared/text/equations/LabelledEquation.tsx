import { createContext, use, useMemo } from "react";
import { equationLabel } from "../../../../bridge/rules/equations";
import { renderInline } from "../inline/Inline";
import { provenanceCite } from "../math/provenanceTags";
import { EquationBadge } from "./EquationBadge";
import type { ProvenanceEntry } from "./provenance";

/** What the equations of an answer need for their badges. Other texts have none, and show no badges. */
export interface AnswerEquations {
  turn: number;
  provenance: Record<string, ProvenanceEntry> | undefined;
  isPending: boolean;
}

export const AnswerEquationsContext = createContext<AnswerEquations | null>(null);

export function LabelledEquation({ source, number }: { source: string; number: number }) {
  const answer = use(AnswerEquationsContext);
  // What becomes known of the answer's equations changes their badges alone.
  const equation = useMemo(() => renderInline(source), [source]);
  if (!answer) return equation;
  const label = equationLabel(answer.turn, number);
  return (
    <div className="group/equation flex items-center gap-2">
      <div className="min-w-0 flex-1">{equation}</div>
      <EquationBadge
        label={label}
        entry={answer.provenance?.[label]}
        cite={provenanceCite(source)}
        pending={answer.isPending}
      />
    </div>
  );
}
