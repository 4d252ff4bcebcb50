/*
 * Turns an asynchronous action into a button state that goes from idle to busy, then to done or
 * failed, and back to idle after a delay. Refs hold what a run must read at once, while state
 * holds what is drawn.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { messageOf } from "../bridge/bridge";

export type ActionState = "idle" | "busy" | "done" | "failed";
export type ActionResult = boolean | { ok: boolean; error?: string };

const DONE_FOR = 1600;
const FAILED_FOR = 4000;

/** Runs the action behind a button and tells how the button looks meanwhile and shortly after. */
export function useAsyncAction(action: () => Promise<ActionResult>): {
  state: ActionState;
  /** Why the last run failed; kept until the next one. */
  error: string;
  run(): Promise<void>;
} {
  const [state, setState] = useState<ActionState>("idle");
  const [error, setError] = useState("");
  // A ref changes immediately, whereas `state` in a closure stays old until the next render.
  const busy = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const latest = useRef(action);
  useEffect(() => {
    // Lets `run` keep one identity for good and still call the action of the last render.
    latest.current = action;
  });
  useEffect(() => () => clearTimeout(timer.current), []);

  const run = useCallback(async () => {
    if (busy.current) return;
    busy.current = true;
    clearTimeout(timer.current);
    setState("busy");
    setError("");
    const { ok, why } = await outcomeOf(latest.current);
    busy.current = false;
    setError(why);
    setState(ok ? "done" : "failed");
    timer.current = setTimeout(() => setState("idle"), ok ? DONE_FOR : FAILED_FOR);
  }, []);
  return { state, error, run };
}

async function outcomeOf(action: () => Promise<ActionResult>): Promise<{ ok: boolean; why: string }> {
  try {
    const result = await action();
    if (typeof result === "boolean") return { ok: result, why: "" };
    // Only `ok: true` is a success; a missing result fails with an empty reason.
    return { ok: result?.ok === true, why: result?.ok === true ? "" : (result?.error ?? "") };
  } catch (error) {
    return { ok: false, why: messageOf(error) };
  }
}
