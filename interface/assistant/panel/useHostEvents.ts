/*
 * Writes what the host reports during a turn into the session's store, where the transcript reads
 * it, and drops it when the session is not the one addressed.
 */
import { useEffect } from "react";
import { bridge } from "../../shared/bridge/bridge";
import type { ChatSession } from "../conversation/ChatSession";

/** Takes the progress and the questions of the running turn, when they are for this panel. */
export function useHostEvents(session: ChatSession): void {
  useEffect(() => {
    const host = bridge();
    const showProgress = (progress: string): void => {
      if (session.isAddressed()) session.store.setState({ progress });
    };
    // A tool "python" at 12 of 60 seconds with the tail "done" reads "python · 12s of 60s — done";
    // a limit of 0 or an empty tail is left out.
    const removers = [
      host.onToolProgress?.(({ tool, elapsed_s, limit_s, tail }) =>
        showProgress(`${tool} · ${elapsed_s}s${limit_s ? ` of ${limit_s}s` : ""}${tail ? ` — ${tail}` : ""}`),
      ),
      host.onAgentProgress?.(showProgress),
      host.onNativeToolUsed?.(showProgress),
      host.onApprovalRequest?.((request) => {
        if (!session.isAddressed()) return;
        // A request id already in the list changes nothing, so a repeated event adds no second
        // card.
        session.store.setState(({ approvals }) =>
          approvals.some(({ requestId }) => requestId === request.requestId)
            ? {}
            : { approvals: [...approvals, request] },
        );
      }),
    ];
    return () => {
      for (const remove of removers) remove?.();
    };
  }, [session]);
}
