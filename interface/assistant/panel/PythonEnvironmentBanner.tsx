/*
 * Shows a strip about the Python environment of one project while it is being set up or after it
 * has failed. The state comes in two ways: one question to the bridge when the project changes,
 * and then the progress events, each of which replaces what is shown. Dismissing only empties the
 * local state, so the next event that is not "ready" brings the strip back.
 */
import { TriangleAlert, X } from "lucide-react";
import { useEffect, useState } from "react";
import type { PythonEnvProgress, PythonEnvState } from "../../../bridge/python";
import { bridge } from "../../shared/bridge/bridge";
import { Button, classNames, IconButton } from "../../shared/controls";
import { Spinner } from "../../shared/status";

type Banner = Omit<PythonEnvProgress, "projectId">;

/** What there is to say of an environment that is not ready. */
function bannerOf({ ready, exhausted, missing }: PythonEnvState): Banner | null {
  if (ready) return null;
  // Not ready and not exhausted means the setup is still going on, so there is no retry button
  // yet.
  if (!exhausted) return { phase: "installing", message: "Setting up the Python environment…" };
  return {
    phase: "failed",
    message: `Python environment incomplete — ${missing.join(", ")} could not be installed.`,
    failed: missing,
    retryable: true,
  };
}

/** Tells when the assistant's scripts may still lack packages. */
export function PythonEnvironmentBanner({
  projectId,
  projectDir,
}: {
  projectId: string;
  projectDir: string;
}) {
  const [banner, setBanner] = useState<Banner | null>(null);
  useEffect(() => {
    let isCurrent = true;
    // Without this, the strip of the project before would stay until the new answer arrives.
    setBanner(null);
    bridge()
      .pythonEnvState?.(projectId)
      .then(
        (state) => isCurrent && setBanner(bannerOf(state)),
        () => {},
      );
    const remove = bridge().onPythonEnvProgress?.(({ projectId: id, ...progress }) => {
      // An event without a project id counts for whichever project is shown; one with another id
      // is dropped.
      if (id && id !== projectId) return;
      setBanner(progress.phase === "ready" ? null : progress);
    });
    return () => {
      isCurrent = false;
      remove?.();
    };
  }, [projectId]);
  if (!banner) return null;

  const hasFailed = banner.phase === "failed";
  return (
    <div
      role="status"
      data-tip={banner.failed?.length ? banner.failed.join(", ") : banner.message}
      className={classNames(
        "flex shrink-0 items-center gap-2 border-b py-1 pr-1 pl-3 text-secondary",
        hasFailed ? "border-amber-200 bg-amber-50 text-amber-950" : "border-sky-200 bg-sky-50 text-sky-950",
      )}
    >
      {hasFailed ? <TriangleAlert size={14} aria-hidden className="shrink-0" /> : <Spinner size={14} />}
      <span className="min-w-0 flex-1 truncate">{banner.message}</span>
      {banner.retryable && (
        <Button
          small
          look="quiet"
          onClick={() => {
            // Set before the call so that the strip changes at once. It has no `retryable`, which
            // takes the button away until an event reports a failure that can be retried.
            setBanner({ phase: "installing", message: "Retrying the Python environment…" });
            void bridge().pythonEnsureEnv?.(projectId, projectDir || null, true);
          }}
        >
          Retry
        </Button>
      )}
      <IconButton small icon={X} label="Dismiss" onClick={() => setBanner(null)} />
    </div>
  );
}
