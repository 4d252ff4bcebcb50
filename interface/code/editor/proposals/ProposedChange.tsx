/*
 * Joins a held proposal to the live editor: its state is worked out from the current document, and
 * the panel's clicks are passed to the proposal's own actions.
 */
import type { Extension } from "@codemirror/state";
import { useMemo } from "react";
import { codeEditorExtensions } from "../../../shared/editor";
import { useEditorValue, type LiveEditor } from "../useLiveEditor";
import { ProposalPanel } from "./ProposalPanel";
import { proposalState, type Proposal, type useProposal } from "./useProposal";

interface ProposedChangeProps {
  proposal: Proposal;
  proposals: ReturnType<typeof useProposal>;
  editor: LiveEditor;
  grammar: Extension;
  tabSize: number;
}

/** The proposal panel, following the text that the user goes on editing. */
export function ProposedChange({ proposal, proposals, editor, grammar, tabSize }: ProposedChangeProps) {
  const state = useEditorValue(editor, ({ doc }) => proposalState(proposal, doc), "ready");
  // Keeps the same array across renders until the grammar changes, so the preview is not handed a
  // new extension each time the state is worked out anew.
  const language = useMemo(() => [grammar, codeEditorExtensions], [grammar]);
  return (
    <ProposalPanel
      {...{ proposal, state, language, tabSize }}
      busy={proposals.isBusy}
      error={proposals.error}
      onAccept={proposals.accept}
      onReject={proposals.reject}
      onRebase={() => void proposals.update()}
      onAskAgain={() => void proposals.askAgain()}
    />
  );
}
