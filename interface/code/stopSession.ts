import { bridge } from "../shared/bridge/bridge";

/** Stops the run of a Python session. Answers what to tell the user when it goes on all the same. */
export async function stopSession(projectId: string, sessionKey: string): Promise<string | null> {
  const answer = await bridge().pythonInterrupt?.(projectId, sessionKey);
  return answer?.stillRunning
    ? "Python is busy and goes on. Stop it again to end it; its variables are lost then."
    : null;
}
