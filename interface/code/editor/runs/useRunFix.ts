/*
 * Joins the last run's error and stderr into one log, requests a fix for it and writes a failure
 * back into the output.
 */
import { useState } from "react";
import { messageOf } from "../../../shared/bridge/bridge";
import type { ProposalRequest } from "../proposals/useProposal";
import type { useRuns } from "./useRuns";

/** Sends the last run's error to the model, whose fix opens as a proposal. */
export function useRunFix(
  { output, setOutput }: ReturnType<typeof useRuns>,
  request: (wish: ProposalRequest) => Promise<string | null>,
) {
  const [isBusy, setIsBusy] = useState(false);

  async function ask(): Promise<void> {
    if (!output || isBusy) return;
    setIsBusy(true);
    const errorLog = [output.error, output.stderr].filter(Boolean).join("\n");
    // A rejection becomes text like any other problem, so the busy state below is still reset.
    const problem = await request({ kind: "fix", errorLog }).catch(
      (failure: unknown) => messageOf(failure) || "no response",
    );
    if (problem !== null) {
      const error = [`AI fix failed: ${problem}`, output.error].filter(Boolean).join("\n\n");
      // Output that was replaced during the wait stays untouched.
      setOutput((now) => (now === output ? { ...output, error } : now));
    }
    setIsBusy(false);
  }

  return { isBusy, ask };
}
