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
  return (
    <section
      role="alert"
      className="flex gap-2.5 rounded-lg border border-amber-300 bg-amber-50 p-3 text-amber-950"
    >
      <TriangleAlert size={16} aria-hidden className="mt-0.5 shrink-0 text-amber-700" />
      <div className="min-w-0 flex-1">
        <p className="leading-5 break-words whitespace-pre-wrap">{request.prompt}</p>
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
