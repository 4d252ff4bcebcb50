/*
 * Puts one approval request before the user and passes the decision on with the request's id. The
 * card holds no state of its own: it stays until its parent no longer draws it.
 */
import { Check, TriangleAlert, X } from "lucide-react";
import type { ApprovalRequest } from "../../../bridge/agent";
import { Button } from "../../shared/controls";

/** A question of the running agent that waits for the user. */
export function PermissionRequestCard({
  request,
  onRespond,
}: {
  request: ApprovalRequest;
  onRespond(requestId: string, decision: "allowed-once" | "rejected"): void;
}) {
  // A question may be followed by the program that it is about.
  const [question, program] = request.prompt.split(/\n\n([\s\S]*)/);
  // The prompt is cut at its first blank line only, as the pattern takes all the rest. "Run
  // this?", a blank line, "a = 1", a blank line and "b = 2" give the question "Run this?" and a
  // program that keeps its own blank line. A prompt without one has no program, and the box is
  // left out.
  return (
    <section
      role="alert"
      className="flex gap-2.5 rounded-lg border border-amber-300 bg-amber-50 p-3 text-amber-950"
    >
      <TriangleAlert size={16} aria-hidden className="mt-0.5 shrink-0 text-amber-700" />
      <div className="min-w-0 flex-1">
        <p className="leading-5 break-words whitespace-pre-wrap">{question}</p>
        {program && (
          <pre className="mt-2 max-h-72 overflow-auto rounded-md bg-page px-2.5 py-2 font-mono text-secondary leading-5 break-words whitespace-pre-wrap text-ink">
            {program}
          </pre>
        )}
        <div className="mt-2.5 flex flex-wrap items-center gap-2">
          <Button
            small
            look="solid"
            icon={Check}
            onClick={() => onRespond(request.requestId, "allowed-once")}
          >
            Allow
          </Button>
          <Button small icon={X} onClick={() => onRespond(request.requestId, "rejected")}>
            Skip
          </Button>
          <span className="text-secondary text-amber-900">Allows this for the rest of this request</span>
        </div>
      </div>
    </section>
  );
}
