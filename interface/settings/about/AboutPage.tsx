/*
 * Shows which build runs, lets the user check for updates, and offers diagnostics to copy into a
 * report. The page asks the host for a diagnostics record and subscribes to the update state; the
 * version and report texts are built from both, with fallbacks while the record is null. Host
 * functions are treated as optional throughout, so a button whose function is absent is not drawn.
 * Failures of a manual check appear in the status line, those of opening the log folder as a
 * notice.
 */
import { useEffect, useState } from "react";
import type { Diagnostics, UpdateState } from "../../../bridge/system";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { useCopy } from "../../shared/clipboard/useCopy";
import { Button } from "../../shared/controls";
import { notice } from "../../shared/notices";
import { useUpdateState } from "../../shared/updates/useUpdateState";
import { SettingsField, SettingsInfoToggle } from "../blocks";
import { buildText, diagnosticsText } from "./diagnostics";
import { YourData } from "./YourData";

/** The running version, what to send with a report, and what leaves the computer. */
export function AboutPage() {
  const [record, setRecord] = useState<Diagnostics | null>(null);
  useEffect(() => {
    // The dialog hides this page rather than unmounting it, which also runs the cleanup. The flag
    // then drops an answer that comes too late, and the next showing asks again while the earlier
    // record stays on display.
    let isShown = true;
    // If the host offers no `diagnostics`, the optional call skips the whole chain, `then` and
    // `catch` included. A failed request is swallowed, because the texts below can do without a
    // record.
    void bridge()
      .diagnostics?.()
      .then((answer) => isShown && setRecord(answer))
      .catch(() => undefined);
    return () => {
      isShown = false;
    };
  }, []);
  const update = useUpdateState();
  // Uses `||`, so an empty version in the record also falls back to the one the update state
  // carries.
  const version = record?.version || update.currentVersion;
  return (
    <div className="flex flex-col gap-6">
      <SettingsField label="Version">
        <p className="pt-1.5">
          Quillmar{version && ` v${version}`}{" "}
          <span className="ml-1 font-mono text-secondary text-faint">{buildText(record)}</span>
        </p>
      </SettingsField>
      <SettingsField label="Updates">
        <Updates update={update} />
      </SettingsField>
      <SettingsField label="Report a problem">
        <Report text={diagnosticsText(record, version)} />
      </SettingsField>
      <SettingsField label="Your data">
        <YourData />
      </SettingsField>
    </div>
  );
}

function Updates({ update }: { update: UpdateState }) {
  const [isChecking, setIsChecking] = useState(false);
  const [answer, setAnswer] = useState("");
  const { updates } = bridge();
  // Busy covers a check started by this button and one that the shared update state reports, so
  // the button stays disabled for either.
  const isBusy = isChecking || update.status === "checking";

  async function check(): Promise<void> {
    setIsChecking(true);
    // Clears the previous failure first, so that it does not stand beside the outcome of the new
    // check.
    setAnswer("");
    try {
      const result = await updates?.check?.();
      // Only an explicit `ok: false` counts as a refusal. A missing answer sets no text, and the
      // outcome is then read from the update state.
      if (result?.ok === false) {
        setAnswer(
          result.reason === "not packaged"
            ? "Updates apply to the installed app only."
            : `Could not check: ${result.reason || "unknown error"}`,
        );
      }
    } catch (error) {
      setAnswer(`Could not check: ${messageOf(error)}`);
    }
    // Reached after a failure too, since the catch above does not rethrow; the button would
    // otherwise stay disabled.
    setIsChecking(false);
  }

  return (
    <div className="flex flex-wrap items-center gap-2">
      {updates?.check && (
        <Button disabled={isBusy} onClick={() => void check()}>
          {isBusy ? "Checking…" : "Check for updates"}
        </Button>
      )}
      {update.status === "ready" && (
        <Button look="solid" onClick={() => void updates?.install?.()}>
          Restart to update
        </Button>
      )}
      {update.status === "available" && (
        <Button onClick={() => void updates?.download?.()}>Open download page</Button>
      )}
      <p role="status" className="text-soft">
        {updateText(update, answer)}
      </p>
    </div>
  );
}

/**
 * The status decides first, and `answer` from a manual check shows only when no case matches. A
 * status of "error" therefore hides it behind the error of the state. Progress is rounded: a
 * percent of 41.6 reads "Downloading… 42%".
 */
function updateText({ status, version, percent, error }: UpdateState, answer: string): string {
  switch (status) {
    case "checking":
      return "Checking…";
    case "available":
      return `Version ${version ?? ""} is available.`;
    case "downloading":
      return `Downloading… ${Math.round(percent)}%`;
    case "ready":
      return `Version ${version ?? ""} is downloaded. Restart to update.`;
    case "error":
      return `Update check failed: ${error || "unknown error"}`;
    default:
      return answer || "You are on the latest version this app knows of.";
  }
}

function Report({ text }: { text: string }) {
  const { isCopied, copy } = useCopy(text);

  // The host can fail in two ways, by an answer without success or by a rejected promise, and both
  // end in the same notice.
  async function openLogFolder(): Promise<void> {
    try {
      const answer = await bridge().openLogFolder?.();
      if (answer && !answer.success) notice(`The log folder could not be opened. ${answer.error}`);
    } catch (error) {
      notice(`The log folder could not be opened. ${messageOf(error)}`);
    }
  }

  return (
    <div className="flex flex-wrap items-center gap-2">
      <Button onClick={copy}>{isCopied ? "Copied" : "Copy diagnostics"}</Button>
      {bridge().openLogFolder && <Button onClick={() => void openLogFolder()}>Open log folder</Button>}
      <SettingsInfoToggle label="What to send">
        <p>
          Paste the diagnostics and attach <code>main.log</code> from the log folder to your report. The log
          holds timings and error messages — never your papers, notes, chats or keys.
        </p>
      </SettingsInfoToggle>
    </div>
  );
}
