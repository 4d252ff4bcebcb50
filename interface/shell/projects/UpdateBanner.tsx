/*
 * Turns the state of the application's update into a progress display or a single button. The
 * state comes from a hook, and offerFor maps it to the button's text, look and action. A press
 * remembers the state it was made in, which marks the button busy until the state changes. What
 * the action returns is ignored: the result is read from the next state.
 */
import { Download, RefreshCw, RotateCw, type LucideIcon } from "lucide-react";
import { useState } from "react";
import type { UpdateState } from "../../../bridge/system";
import { bridge } from "../../shared/bridge/bridge";
import { Button, classNames } from "../../shared/controls";
import { Progress } from "../../shared/status";
import { useUpdateState } from "../../shared/updates/useUpdateState";

/** Offers an update of the application; shows nothing while there is none. */
export function UpdateBanner({ placement = "sidebar" }: { placement?: "sidebar" | "home" }) {
  const state = useUpdateState();
  /** The state in which a button was pressed: busy until another one arrives. */
  const [pressedIn, setPressedIn] = useState<UpdateState | null>(null);
  // Compares by identity, so a new state object ends the busy look without any reset, even if its
  // status is the same.
  const isBusy = pressedIn === state;
  const version = state.version ? `v${state.version}` : "";
  const place = placement === "sidebar" ? "mx-2 mb-2" : "w-full";
  // Must come after the hooks above, which React needs to run in the same order on each render.
  if (state.status === "idle" || state.status === "checking") return null;
  if (state.status === "downloading") {
    // The text is rounded but the bar gets the exact value: 41.6 reads as 42%.
    return (
      <div className={classNames("flex flex-col gap-1.5 rounded-md border border-hairline px-3 py-2", place)}>
        <p className="flex justify-between">
          <span>Downloading {version || "update"}</span>
          <span className="text-faint tabular-nums">{Math.round(state.percent)}%</span>
        </p>
        <Progress label="Download of the update" value={state.percent} />
      </div>
    );
  }

  const { icon, label, end, look, run } = offerFor(state, isBusy, version);
  return (
    <Button
      icon={icon}
      look={look}
      busy={isBusy}
      data-tip={state.status === "error" ? state.error || label : undefined}
      className={classNames("justify-start", place)}
      onClick={async () => {
        // Set before the wait, so that the button is busy at once.
        setPressedIn(state);
        await run().catch(() => undefined);
        // Here state is still the one from the press. Once the download call has settled the
        // button is released, so a failed download can be tried again even if no new state came.
        if (state.status === "available") setPressedIn(null);
      }}
    >
      <span className="flex-1 text-left">{label}</span>
      {end && <span className="text-secondary opacity-75">{end}</span>}
    </Button>
  );
}

/**
 * An empty end draws nothing at the button's right side.
 */
interface UpdateOffer {
  icon: LucideIcon;
  label: string;
  end: string;
  look: "solid" | "outline";
  run(): Promise<unknown>;
}

/**
 * The last return serves every status not named here. The banner has dealt with idle, checking and
 * downloading before the call.
 */
function offerFor({ status }: UpdateState, isBusy: boolean, version: string): UpdateOffer {
  const { updates } = bridge();
  if (status === "error") {
    // The async wrapper gives a promise even where the host offers no updates, so the caller can
    // attach its catch.
    const run = async () => updates?.check?.();
    return { icon: RefreshCw, label: "Update check failed", end: "Retry", look: "outline", run };
  }
  if (status === "ready") {
    const run = async () => updates?.install?.();
    const label = isBusy ? "Restarting…" : "Restart to update";
    return { icon: RotateCw, label, end: isBusy ? "" : version, look: "solid", run };
  }
  const run = async () => updates?.download?.();
  return { icon: Download, label: "Update available", end: version, look: "outline", run };
}
