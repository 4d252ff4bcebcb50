/*
 * Reads the state of the application's update once on mounting, then follows what the bridge
 * reports.
 */
import { useEffect, useState } from "react";
import type { UpdateState } from "../../../bridge/system";
import { bridge } from "../bridge/bridge";

const unknown: UpdateState = { status: "idle", version: null, percent: 0, error: null, currentVersion: "" };

/** Where the application's own update stands. */
export function useUpdateState(): UpdateState {
  const [state, setState] = useState(unknown);
  useEffect(() => {
    const { updates } = bridge();
    updates?.getState?.().then(setState, () => undefined);
    // What `onState` answers becomes the effect's cleanup; without `updates` the state stays
    // `unknown`.
    return updates?.onState?.(setState);
  }, []);
  return state;
}
