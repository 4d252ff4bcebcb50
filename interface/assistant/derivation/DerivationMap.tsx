/*
 * Holds which step is chosen and which question is asked of it, and derives the rest from these
 * two. The ranking feeds both children: the drawing marks suspects and cleared steps, the details
 * list them with reasons. Clicks in either child come back here as a new choice or question.
 */
import { useMemo, useState } from "react";
import type { DerivationGraph } from "../../../bridge/assistant";
import { DerivationDrawing } from "./DerivationDrawing";
import { rankSuspects, type Suspect } from "./graph";
import { StepDetails, type Question } from "./StepDetails";

/** Steps as boxes from what is given down to the results, with what can be asked of each. */
export function DerivationMap({ graph, large = false }: { graph: DerivationGraph; large?: boolean }) {
  const [chosen, setChosen] = useState<number | null>(null);
  const [question, setQuestion] = useState<Question | null>(null);
  // Null until there is both a step and a question, which the drawing takes as "do not fade
  // anything".
  const analysis = useMemo(
    () => (chosen !== null && question ? rankSuspects(graph, chosen, question === "mismatch") : null),
    [graph, chosen, question],
  );
  const choose = (id: number | null): void => {
    setChosen(id);
    // A question belongs to the step it was asked of. If it were kept, "mismatch" could carry over
    // to a step that does not offer it.
    setQuestion(null);
  };
  const node = graph.nodes.find((candidate) => candidate.id === chosen);
  // Filled in ranking order, which the drawing relies on to number its badges.
  const suspects = useMemo(
    () => new Map<number, Suspect>(analysis?.suspects.map((suspect) => [suspect.id, suspect])),
    [analysis],
  );
  return (
    <div className="border-t border-hairline">
      <div className="overflow-auto bg-paper" style={{ maxHeight: large ? "70vh" : 460 }}>
        <DerivationDrawing
          graph={graph}
          chosen={chosen}
          suspects={suspects}
          cleared={new Set(analysis?.cleared.map((step) => step.id))}
          isAsked={analysis !== null}
          onChoose={(id) => choose(id === chosen ? null : id)}
        />
      </div>
      {node ? (
        <StepDetails
          graph={graph}
          node={node}
          question={question}
          analysis={analysis}
          onAsk={(next) => setQuestion(next === question ? null : next)}
          onChoose={choose}
        />
      ) : (
        <p className="border-t border-hairline px-3 py-2 text-secondary text-faint">
          Click a step to see it, jump to its equation, or ask what it depends on. Solid arrows were recorded
          in the code; dashed ones are guesses; ≈ marks an approximation.
        </p>
      )}
    </div>
  );
}
