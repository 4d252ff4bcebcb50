/*
 * Carries out what the user does in a chat panel, between the views, the ChatSession that holds
 * the conversation, and the bridge. It is created once and outlives many draws, so the host's
 * current props must be handed in through follow(), and methods read them when they are called.
 * Text leaves the composer on sending and comes back to it on rewinding. Failures and refusals
 * mostly end as a notice in the session, which the panel shows for a moment.
 */
import { createRef } from "react";
import { isPrivatePath, privateNotice } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { attachItems, attachNotice, type Items } from "../attachments/attachItems";
import { contextFileOf, type ContextFile } from "../attachments/contextFiles";
import { Distiller } from "../attachments/distill";
import type { ComposerHandle } from "../composer/ChatComposer";
import type { FileSearch } from "../composer/useMentions";
import { ChatSession } from "../conversation/ChatSession";
import { CONTEXT_CLEARED_NOTE, systemNote, userTurn } from "../conversation/messages";
import type { MessageActions } from "../messages/actions";
import { runScript } from "../scripts/runScript";
import { makeReportFile } from "../turn/report";
import { sendMessage } from "../turn/sendMessage";
import type { ChatPanelProps } from "./props";

/**
 * The limit passed with each file search.
 */
const MOST_MENTIONED = 8;

/** What the user can do in a chat panel. Its functions never change, so views hand them on freely. */
export class ChatController {
  readonly session: ChatSession;
  readonly composer = createRef<ComposerHandle>();
  private readonly distiller = new Distiller();

  /**
   * The callbacks read this.props when they fire instead of capturing the first props, so they
   * reach the handlers that follow() stored last.
   */
  constructor(private props: ChatPanelProps) {
    this.session = new ChatSession({
      variant: props.variant ?? "side",
      onMeta: (chat) => this.props.onChatMeta?.(chat),
      onOpenInTab: (chat) => this.props.onOpenInTab?.(chat),
    });
  }

  /** Call with the panel's props after each time it was drawn. */
  follow(props: ChatPanelProps): void {
    this.props = props;
  }

  /** Without a text, sends what stands in the composer. */
  readonly send = (given?: string): void => {
    const { loading } = this.session;
    // While a chat is loading, sending waits and then starts over from the top. Without a given
    // text the composer is read only then, so what was typed in the meantime is sent too.
    if (loading) {
      void loading.then(() => this.send(given));
      return;
    }
    const written = this.composer.current?.getInput() ?? "";
    const text = given ?? written;
    const { contextFiles: files, onOpenFile, onRemoveContextFile } = this.props;
    // When sendMessage does not take the message, the composer and the pinned files stay as they
    // are, and nothing the user wrote is lost.
    if (!sendMessage(this.session, { text, files, distiller: this.distiller, onOpenFile })) return;
    // A given text leaves a different draft alone: sending "Continue" while "My next question"
    // stands in the composer keeps that draft.
    if (text === written) this.composer.current?.clearInput();
    // Pictures go with one message and are unpinned after it; other files stay pinned for the
    // following ones.
    for (const file of files) if (file.type === "image") onRemoveContextFile(file.path);
  };

  readonly stop = async (): Promise<void> => {
    try {
      await this.session.state.activity?.stop();
    } catch (error) {
      this.session.say(`It could not be stopped. ${messageOf(error)}`);
    }
  };

  readonly clearContext = (): void => this.session.append(systemNote(CONTEXT_CLEARED_NOTE));

  readonly pin = (path: string): void => {
    // A private path is never pinned from here; the user gets a notice instead.
    if (isPrivatePath(path, this.props.projectDir)) this.session.say(privateNotice(path));
    else this.props.onAddContextFile(contextFileOf(path));
  };

  readonly attach = async (items: Items, kind: "drop" | "paste"): Promise<void> => {
    const attached = await attachItems(items, this.props, kind);
    for (const file of attached.files) this.props.onAddContextFile(file);
    const notice = attachNotice(attached, kind);
    if (notice) this.session.say(notice);
  };

  /** Reads the pinned files ahead of the message that they go with. */
  prepareFiles(files: readonly ContextFile[]): void {
    this.distiller
      .prepare(files)
      .catch((error: unknown) =>
        console.error(`[ChatPanel] attachment planning failed: ${messageOf(error)}`),
      );
  }

  readonly searchFiles: FileSearch = async (query) => {
    // A bridge without file search, or a search without success, gives an empty list, so the
    // caller needs no case for failure.
    const answer = await bridge().searchProjectFiles?.({
      project_dir: this.props.projectDir,
      query,
      limit: MOST_MENTIONED,
    });
    return answer?.success ? answer.files : [];
  };

  readonly respond = (requestId: string, decision: "allowed-once" | "rejected"): void => {
    // The request leaves the list at once, without waiting for the bridge to take the decision.
    this.session.store.setState(({ approvals }) => ({
      approvals: approvals.filter((request) => request.requestId !== requestId),
    }));
    void bridge().respondToApproval?.(requestId, decision);
  };

  /** Goes back to before a message. Answers why that failed, or null. */
  async rewind(messageId: string, restoreFiles: boolean): Promise<string | null> {
    const { messages, chatId } = this.session.state;
    const index = messages.findIndex((message) => message.id === messageId);
    const message = messages[index];
    // An unknown id gives index -1 and so no message. That counts as done, not as a failure, and
    // the caller closes its dialog.
    if (!message) return null;
    try {
      // The bridge goes first and the conversation is cut only afterwards, so a rewind that the
      // bridge reports as failed leaves the messages in place.
      const answer = await bridge().rewindChat?.(chatId, userTurn(messages, index), restoreFiles);
      if (answer && !answer.success) return `Could not rewind: ${answer.error}`;
      await this.session.cutBefore(index);
    } catch (error) {
      return `Could not rewind: ${messageOf(error)}`;
    }
    // The message was looked up before the cut, so its text is still at hand and can be edited and
    // sent again.
    this.composer.current?.setInput(message.content);
    return null;
  }

  /** `onRewind` asks the user first. */
  actions(onRewind: (messageId: string) => void): MessageActions {
    const { session } = this;
    // Each call builds a new object. Keep the result between draws, or everything that reads the
    // context is drawn again.
    return {
      openUrl: (url) => this.props.onOpenUrl(url),
      openFile: (file) => this.props.onOpenFile(file),
      openSettings: () => this.props.onOpenSettings(),
      rewind: onRewind,
      runScript: (id) => runScript(session, id),
      // Copies the message and its code block instead of changing them, since memoised bubbles
      // notice only new objects. The status "rejected" then folds the code.
      rejectScript: (id) =>
        session.update(id, (message) => ({
          ...message,
          codeBlock: message.codeBlock && { ...message.codeBlock, status: "rejected" },
        })),
      generateReport: (id) => void makeReportFile(session, id, this.props.onOpenFile),
    };
  }
}
