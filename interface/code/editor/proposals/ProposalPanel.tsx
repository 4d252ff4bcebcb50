/*
 * Draws a proposed change as a header with the decision buttons, a strip for progress or trouble,
 * and a diff. It decides nothing itself: the state, the busy flag and the error come from the
 * parent, and clicks go back through callbacks. Only the line counts, which the diff preview
 * reports, are kept here.
 */
import type { Extension } from "@codemirror/state";
import { Check, RefreshCw, X } from "lucide-react";
import { useState } from "react";
import { Button, classNames } from "../../../shared/controls";
import { DiffPreview, PrimaryButton, type DiffStats } from "../../../shared/editor";
import { Spinner } from "../../../shared/status";
import type { Proposal, ProposalState } from "./useProposal";

interface ProposalPanelProps {
  proposal: Proposal;
  /**
   * Anything but "ready" disables Accept, dims the diff and opens the strip.
   */
  state: ProposalState;
  /**
   * Takes precedence over the error in the strip, hides the buttons there and disables Accept.
   * Reject stays usable.
   */
  busy: boolean;
  /**
   * Empty when there is none. Otherwise it replaces the strip's text for the state, even when the
   * proposal is ready.
   */
  error: string;
  language: Extension;
  tabSize: number;
  onAccept(): void;
  onReject(): void;
  /**
   * Offered only while the proposal is stale, when its changes may still be movable onto the new
   * text.
   */
  onRebase(): void;
  /**
   * Offered only after a conflict, when moving the changes has already failed for this text.
   */
  onAskAgain(): void;
}

/**
 * The text for "ready" is empty because the strip then appears only for a running request or an
 * error, and both bring their own words.
 */
const STRIPS = {
  ready: "",
  stale: "The file changed after this was proposed, so it cannot be applied as shown.",
  conflict: "Your edits touch the same text as the proposed change, so it cannot be moved onto them.",
};

/** A change that the model proposes, to be accepted or discarded. */
export function ProposalPanel({
  proposal,
  state,
  busy,
  error,
  language,
  tabSize,
  onAccept,
  onReject,
  onRebase,
  onAskAgain,
}: ProposalPanelProps) {
  // Null until the preview first reports, so the header shows no counts rather than zeros.
  const [stats, setStats] = useState<DiffStats | null>(null);
  const { request, note, model } = proposal;
  // An edit is summed up by the user's own instruction in quotes, a fix by the model's note, which
  // may be absent.
  const summary = request.kind === "edit" ? `“${request.instruction}”` : note;
  const isReady = state === "ready";
  return (
    <section aria-label="Proposed change" className="flex h-full flex-col bg-page">
      <header className="flex items-center gap-2 px-3 py-1.5">
        <h3 className="shrink-0 font-medium">
          {request.kind === "fix" ? "Proposed fix" : "Proposed rewrite"}
        </h3>
        <span data-tip={summary} className="min-w-0 flex-1 truncate text-soft">
          {summary}
        </span>
        {stats && (
          <span
            data-tip={`${stats.chunks} changed region${stats.chunks === 1 ? "" : "s"}`}
            className="font-mono text-secondary whitespace-nowrap"
          >
            <span className="text-emerald-700">+{stats.added}</span>{" "}
            <span className="text-rose-700">−{stats.removed}</span>
          </span>
        )}
        {model && (
          <span className="hidden max-w-40 truncate text-secondary text-faint xl:inline">{model}</span>
        )}
        <Button icon={X} data-tip="Discard the proposal. The file is unchanged." onClick={onReject}>
          Reject
        </Button>
        <PrimaryButton
          icon={Check}
          label="Accept"
          title={
            isReady
              ? "Apply as one edit — Ctrl+Z undoes it. Nothing is saved."
              : "The file changed after this was proposed — update the diff first"
          }
          disabled={!isReady || busy}
          onClick={onAccept}
        />
      </header>
      {(busy || error || !isReady) && (
        <div
          role="status"
          className={classNames(
            "flex min-h-9 items-center gap-2 px-3 py-1 text-secondary",
            error && !busy ? "bg-rose-50 text-rose-800" : "bg-amber-50 text-amber-900",
          )}
        >
          {busy && <Spinner />}
          <span className="min-w-0 flex-1">
            {busy ? "Asking the model again with the file as it is now…" : error || STRIPS[state]}
          </span>
          {!busy && state === "stale" && (
            <Button small icon={RefreshCw} onClick={onRebase}>
              Update the diff
            </Button>
          )}
          {!busy && state === "conflict" && (
            <Button small icon={RefreshCw} onClick={onAskAgain}>
              Ask again
            </Button>
          )}
        </div>
      )}
      <div className="min-h-0 flex-1 border-t border-hairline">
        <DiffPreview
          original={proposal.original}
          proposed={proposal.proposed}
          language={language}
          tabSize={tabSize}
          onStats={setStats}
          dimmed={!isReady}
        />
      </div>
    </section>
  );
}
