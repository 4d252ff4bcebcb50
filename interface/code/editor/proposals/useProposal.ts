/*
 * Asks the model for a fix or a rewrite, turns the answer into a list of changes and holds it
 * until the user accepts or rejects it. Each proposal is tied to the exact text it was computed
 * for. Once the document differs from that text, it must be moved by `update` or requested again
 * by `askAgain` before `accept` will apply it.
 */
import type { Text } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { useEffect, useRef, useState } from "react";
import { isPrivatePath, privateNotice } from "../../../../bridge/rules/paths";
import { bridge, messageOf } from "../../../shared/bridge/bridge";
import { applyEdit } from "../../../shared/editor";
import {
  applyChangesToText,
  diffToChanges,
  fitTrailingNewline,
  mapThroughDiff,
  normalizeNewlines,
  rebaseChanges,
  type DiffRange,
  type TextChange,
} from "./changes";

export type ProposalRequest = { kind: "fix"; errorLog: string } | { kind: "edit"; instruction: string };

interface Range {
  from: number;
  to: number;
}

/** What the model wants to change, against the text as it was when it was asked. */
export interface Proposal {
  request: ProposalRequest;
  /**
   * The document that the offsets in `changes` count in; `original` is the same text as a string.
   */
  base: Text;
  original: string;
  changes: TextChange[];
  proposed: string;
  /** The rewritten part, for a rewrite. */
  range?: Range;
  note?: string;
  model?: string;
  /** The text onto which the changes could not be moved. */
  conflictWith?: Text;
}

export type ProposalState = "ready" | "stale" | "conflict";

/**
 * Undoing the later edits makes a proposal ready again, since contents are compared. A conflict
 * holds only for the very text on which moving failed; one more edit makes it stale, and moving
 * can be tried anew.
 */
export function proposalState({ base, conflictWith }: Proposal, text: Text): ProposalState {
  if (text.eq(base)) return "ready";
  return conflictWith && text.eq(conflictWith) ? "conflict" : "stale";
}

interface ProposalSubject {
  view: EditorView | null;
  language: string;
  fileName: string;
  filePath?: string;
  projectDir?: string;
}

const NO_ASSIST = "AI assist is not available in this window. Reload it.";
const FAILED = "AI assist failed.";

/**
 * The diff library is loaded on first use. After 500 ms the diff may turn coarser, but its ranges
 * still lead from one text to the other.
 */
async function compare(a: string, b: string): Promise<readonly DiffRange[]> {
  const { diff } = await import("@codemirror/merge");
  return diff(a, b, { timeout: 500 });
}

/** Asks the model for changes and holds them until the user has decided. */
export function useProposal(
  read: () => ProposalSubject,
  filePath: string | undefined,
  notice: (text: string) => void,
) {
  const [proposal, setProposal] = useState<Proposal | null>(null);
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState("");
  // Lets code that resumes after an await see whether its proposal is still the one on show; the
  // `proposal` it closed over cannot tell.
  const shown = useRef(proposal);
  useEffect(() => {
    shown.current = proposal;
  });

  function drop(): void {
    setProposal(null);
    setError("");
  }
  useEffect(drop, [filePath]);

  /** Answers why there is no proposal, or null when there is one. */
  async function request(wish: ProposalRequest, givenRange?: Range): Promise<string | null> {
    const { view, language, fileName, filePath, projectDir } = read();
    const assist = bridge().aiEditorAssist;
    if (!view || !assist) return NO_ASSIST;
    // Returns before any of the file's text is handed to the assistant.
    if (isPrivatePath(filePath, projectDir)) return privateNotice(filePath);
    const { doc: base, selection } = view.state;
    const original = base.toString();
    const { from, to } = givenRange ?? selection.main;
    // Only a rewrite has a range. A fix is compared with the whole text, so its changes need no
    // shift.
    const range = wish.kind === "edit" ? { from, to } : undefined;
    if (range && from === to) return "Select the code to rewrite first.";
    const old = range ? original.slice(from, to) : original;

    const about = { language, fileName, filePath, pane: "code" as const, code: original };
    const answer = await assist(
      wish.kind === "fix"
        ? { ...about, task: "fix", errorLog: wish.errorLog }
        : { ...about, task: "edit", instruction: wish.instruction, selection: old },
    );
    if (!answer.success || !answer.text) return answer.error || "The model returned nothing.";
    const next = range ? fitTrailingNewline(old, answer.text) : normalizeNewlines(answer.text);
    // The diff counts from the start of the rewritten part. For a selection that begins at 100, a
    // difference at 3 becomes a change at 103.
    const changes = diffToChanges(await compare(old, next), next, range?.from);
    const { note, modelName: model } = answer;
    if (changes.length === 0) return `The model proposed no change${note ? ` (${note})` : ""}.`;
    const proposed = applyChangesToText(original, changes);
    // The base was taken before the model was asked, so typing in the meantime shows up as a stale
    // proposal.
    setProposal({ request: wish, base, original, changes, proposed, range, note, model });
    setError("");
    return null;
  }

  function accept(): void {
    const { view } = read();
    if (!proposal || !view) return;
    // The changes are bare offsets into the base; in any other text they would replace the wrong
    // characters. This looks at the live document, not at the state last rendered.
    if (!view.state.doc.eq(proposal.base)) {
      return setError("The file changed after this was proposed. Update the diff first.");
    }
    applyEdit(view, proposal.changes, "input.ai");
    drop();
    view.focus();
    notice("Applied as one edit — Ctrl+Z undoes it. Not saved yet.");
  }

  function reject(): void {
    drop();
    read().view?.focus();
  }

  /** Moves the changes onto the text as it is now. */
  async function update(): Promise<void> {
    const { view } = read();
    if (!proposal || !view) return;
    setError("");
    try {
      const base = view.state.doc;
      const original = base.toString();
      // These are the user's edits: what leads from the text of the proposal to the present one.
      const edits = await compare(proposal.original, original);
      const changes = rebaseChanges(proposal.changes, edits);
      // The proposal may have been rejected or replaced during the comparison, and setting it now
      // would bring it back.
      if (shown.current !== proposal) return;
      // The old base and changes stay, so the diff remains on show and can still be moved after
      // further edits.
      if (!changes) return setProposal({ ...proposal, conflictWith: base });
      // The passage moves along, so that asking again later still covers the same code.
      const range = proposal.range && mapRange(proposal.range, edits);
      const proposed = applyChangesToText(original, changes);
      setProposal({ ...proposal, base, original, changes, proposed, range, conflictWith: undefined });
    } catch (failure) {
      setError(messageOf(failure) || "Could not update the diff.");
    }
  }

  /** Asks the model the same again, with the text as it is now. */
  async function askAgain(): Promise<void> {
    const { view } = read();
    if (!proposal || !view) return;
    setIsBusy(true);
    setError("");
    try {
      // A rewrite needs its passage located in the present text, since the selection may have
      // moved elsewhere. A fix has no range and skips the comparison.
      const edits = proposal.range && (await compare(proposal.original, view.state.doc.toString()));
      const range = proposal.range && edits && mapRange(proposal.range, edits);
      // `request` answers a reason on failure and null on success, which leaves the error empty.
      setError((await request(proposal.request, range)) ?? "");
    } catch (failure) {
      setError(messageOf(failure) || FAILED);
    } finally {
      setIsBusy(false);
    }
  }

  async function requestEdit(instruction: string): Promise<{ error?: string }> {
    return { error: (await request({ kind: "edit", instruction })) ?? undefined };
  }

  return { proposal, isBusy, error, request, requestEdit, accept, reject, update, askAgain };
}

/** What was inserted at either edge falls inside. */
function mapRange({ from, to }: Range, edits: readonly DiffRange[]): Range {
  // For a range of 10–20, two characters inserted at 20 give 10–22, and two inserted at 10 also
  // give 10–22.
  return { from: mapThroughDiff(from, edits, -1), to: mapThroughDiff(to, edits, 1) };
}
