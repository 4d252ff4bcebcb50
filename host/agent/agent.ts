/*
 * Gives each page its own set of handlers for asking, stopping, permissions and rewinding. They
 * share the variables of `open`: one turn at a time, and the approvals and refused files, which
 * are handed to each new turn and so outlast it. A question starts a turn and waits for its end,
 * while answers to approvals come in through a separate call in the meantime.
 */
import type { AgentBridge } from "../../bridge/agent";
import type { AssistantBridge } from "../../bridge/assistant";
import { relativeTo } from "../../bridge/rules/paths";
import type { Family } from "../family";
import { realPathOf } from "../files/privateFolder";
import { attempt } from "../sentence";
import { Approvals } from "./approvals";
import { getPermissions, listenToPermissions, setPermissions } from "./permissions";
import { ConversationChanges } from "./rewind/changes";
import { forgetTurns, restorableFiles, restoreFiles } from "./rewind/rewind";
import { RefusedFiles } from "./turn/RefusedFiles";
import { Turn } from "./turn/Turn";

type Conversation = Pick<AssistantBridge, "geminiChatStream" | "onAiChatChunk" | "stopAiGeneration">;

/** Conversations with tools, and what the assistant may do and has done in a project. */
export const agentFamily: Family<AgentBridge & Conversation> = {
  listeners: [
    "onAiChatChunk",
    "onAgentProgress",
    "onToolProgress",
    "onApprovalRequest",
    "onPermissionsChanged",
  ],
  open(page) {
    const approvals = new Approvals(page);
    const refusedFiles = new RefusedFiles();
    let turn: Turn | null = null;
    // Looks up the turn at the moment of leaving, so it stops whichever one is then running.
    page.onLeave(() => turn?.stop());
    page.onLeave(
      listenToPermissions(page.home, (permissions) => page.emit("onPermissionsChanged", permissions)),
    );
    // The real path, since the files of a rewind are shown relative to it.
    const realProject = (): Promise<string> => realPathOf(page.project?.folder ?? "/");
    const changesOf = (chatId: string): ConversationChanges => new ConversationChanges(page.home, chatId);

    return {
      async geminiChatStream(request) {
        // Nothing is awaited between this check and the assignment, so two calls cannot both get
        // through.
        if (turn) return { error: "Another answer is still being written. Stop it first, or wait for it." };
        turn = new Turn(page, request, approvals, refusedFiles);
        try {
          return await turn.over;
        } finally {
          // Also after a failure, or every later question would be refused. A stop alone does not
          // free the place; the turn has to be over.
          turn = null;
        }
      },
      stopAiGeneration: () => turn?.stop(),
      // Any decision other than "allowed-once" counts as a refusal.
      respondToApproval: (requestId, decision) => approvals.answer(requestId, decision === "allowed-once"),
      getPermissions: () => getPermissions(page.home),
      setPermissions: (fields) => setPermissions(page.home, fields),
      // This `turn` is the one to go back to and hides the running turn of the same name.
      async rewindPreview(chatId, turn) {
        const files = await restorableFiles(changesOf(chatId), turn);
        const project = await realProject();
        return {
          available: true,
          files: files.map(({ status, path }) => ({ status, path: relativeTo(project, path) ?? path })),
        };
      },
      rewindChat: (chatId, turn, withFiles) =>
        attempt("The files could not be restored", async () => {
          // Files come first: if restoring them throws, the turns are not forgotten and the record
          // of changes is still there for another try.
          const changes = changesOf(chatId);
          if (withFiles) await restoreFiles(changes, turn, await realProject());
          await forgetTurns(changes, turn, withFiles);
          return { success: true as const };
        }),
      aiDeleteSessionArtifacts: ({ chatId }) => changesOf(chatId).remove(),
    };
  },
};
