/*
 * Shows the chosen step in full, with its note, formula, checks and links to its equations, and
 * lets the reader ask what could be wrong with it. It does not rank anything itself: a button
 * reports the question through onAsk, and the answer returns as the analysis prop. The question
 * about a mismatch is offered only for a derived step that passed, because that ranking leaves the
 * step itself out and looks only upstream.
 */
import type { DerivationGraph, DerivationNode } from "../../../bridge/assistant";
import { Button } from "../../shared/controls";
import { jumpToEquation, TypesetMath } from "../../shared/text";
import { stepStatusText, type rankSuspects } from "./graph";
import { stepKind } from "./names";

/** What can be asked of a step. */
export type Question = "suspects" | "mismatch";

export function StepDetails({
  graph,
  node,
  question,
  analysis,
  onAsk,
  onChoose,
}: {
  graph: DerivationGraph;
  node: DerivationNode;
  question: Question | null;
  /**
   * Null means that nothing was asked, so the answer section is absent. An analysis with no
   * suspects is different: it says that nothing upstream is unchecked.
   */
  analysis: ReturnType<typeof rankSuspects> | null;
  /**
   * Called with the same question again when its button is pressed twice; the map then takes the
   * question back.
   */
  onAsk(question: Question): void;
  /**
   * Receives the id of a suspect clicked in the list. In the map this also clears the question, so
   * the list closes and the details move to that suspect.
   */
  onChoose(id: number): void;
}) {
  // The analysis carries ids and reasons but no labels, so these are looked up in the graph; an id
  // it lacks gives an empty text.
  const labelOf = (id: number): string => graph.nodes.find((step) => step.id === id)?.label ?? "";
  // The solid look marks the question now being answered.
  const ask = (kind: Question, text: string) => (
    <Button small look={question === kind ? "solid" : "outline"} onClick={() => onAsk(kind)}>
      {text}
    </Button>
  );
  return (
    <div className="flex flex-col gap-2 border-t border-hairline p-3">
      <div>
        <p className="font-medium">{node.label}</p>
        <p className="text-secondary text-faint">
          step {node.id} · {stepKind(node)} · {stepStatusText(node)}
        </p>
      </div>
      {node.note && <p className="text-soft">{node.note}</p>}
      {node.latex && (
        <div className="overflow-x-auto">
          <TypesetMath tex={node.latex} displayMode fallback={node.latex} />
        </div>
      )}
      {node.checks && node.checks.length > 0 && (
        <p className="text-secondary text-soft">
          Checks: {node.checks.map(({ label, status }) => `${label} — ${status}`).join("; ")}
        </p>
      )}
      <div className="flex flex-wrap gap-1.5">
        {node.equations?.map((label) => (
          <Button key={label} small onClick={() => jumpToEquation(label)}>
            go to ({label})
          </Button>
        ))}
        {ask("suspects", "What could be wrong here?")}
        {!node.base && node.status === "PASS" && ask("mismatch", "Doesn't match experiment")}
      </div>
      {analysis && (
        <div className="flex flex-col gap-1.5 border-t border-hairline pt-2 text-secondary">
          {question === "mismatch" && (
            <p className="text-soft">
              The algebra into this result was checked, so the cause is upstream: an approximation, an
              assumption or a theory it rests on.
            </p>
          )}
          {analysis.suspects.length === 0 ? (
            <p>Nothing upstream is unchecked.</p>
          ) : (
            <ol className="list-decimal pl-5">
              {analysis.suspects.map(({ id, reason }) => (
                <li key={id}>
                  <button
                    type="button"
                    onClick={() => onChoose(id)}
                    className="font-medium text-emerald-800 hover:underline"
                  >
                    {labelOf(id)}
                  </button>{" "}
                  — {reason}
                </li>
              ))}
            </ol>
          )}
          {analysis.cleared.length > 0 && (
            <p className="text-faint">
              Cleared by SymPy: {analysis.cleared.map(({ id }) => labelOf(id)).join(", ")}
            </p>
          )}
        </div>
      )}
    </div>
  );
}
