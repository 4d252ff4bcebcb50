import { createStore } from "zustand/vanilla";
import type { ApprovalRequest } from "../../../bridge/agent";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { Saver } from "../../shared/unsaved";
import { holdsAnsweringLock } from "../panels/answeringLock";
import {
  claimChat,
  isChatInSidePanel,
  isChatOwnedElsewhere,
  registerReleaseHandler,
  releasePanel,
  requestChatRelease,
} from "../panels/chatOwnership";
import { chatsOfOtherWindows } from "../panels/otherWindows";
import {
  loadChatIndex,
  NEW_TITLE,
  updateChatIndex,
  withActiveChat,
  type ChatSessionEntry,
} from "./chatIndex";
import { systemNote, withoutWaiting, type ChatMessage } from "./messages";
import { eraseTranscript, loadTranscript, saveTranscript } from "./transcript";

/** Something that keeps the panel busy: an answer, or a script, report or fix of its own. */
export interface Activity {
  stop(): Promise<void>;
  /** Settles, always well, when nothing of it can change the conversation any more. */
  over: Promise<void>;
}

export interface ChatState {
  /** "default" until a conversation has been loaded. */
  chatId: string;
  messages: readonly ChatMessage[];
  sessions: readonly ChatSessionEntry[];
  activity: Activity | null;
  /** What the running tool or agent last said of itself. */
  progress: string | null;
  approvals: readonly ApprovalRequest[];
  /** Said at the panel's foot for a moment. */
  notice: string | null;
}

export interface ChatProject {
  projectId: string;
  projectDir: string;
}

export interface ChatTitle {
  chatId: string;
  title: string;
}

interface SessionOptions {
  variant: "side" | "tab";
  /** Told when the panel shows another conversation, or the same under another title. */
  onMeta(meta: ChatTitle): void;
  /** Shows a conversation that has a tab, or gives it one. */
  onOpenInTab(meta: ChatTitle): void;
}

const SAVE_DELAY = 1500;
const UNLOADED = "default";
const IN_OTHER_WINDOW = "That chat is open in another window. Go on with it there, or close it there first.";

/** The conversation that one panel shows, with its place in storage and among the other panels. */
export class ChatSession {
  readonly panelId: string;
  readonly saver: Saver;
  readonly store = createStore<ChatState>(() => ({
    chatId: UNLOADED,
    messages: [],
    sessions: [],
    activity: null,
    progress: null,
    approvals: [],
    notice: null,
  }));
  project: ChatProject = { projectId: "", projectDir: "" };
  /** The project that was asked for last; the one before may still have something to finish. */
  private opened = this.project;
  /** Until it settles, nothing can be said yet. */
  loading: Promise<void> | null = null;
  private isPresent = false;

  constructor(private readonly options: SessionOptions) {
    this.panelId = `${options.variant}-${Math.random().toString(36).slice(2, 9)}`;
    this.saver = new Saver({
      delay: SAVE_DELAY,
      write: () => saveTranscript(this.project.projectId, this.state.chatId, this.state.messages),
      onState: (state, error) => {
        if (state === "error") this.say(error);
      },
    });
  }

  get state(): ChatState {
    return this.store.getState();
  }

  say(notice: string): void {
    this.store.setState({ notice });
  }

  /** Joins the other panels. The answer leaves them: it ends what runs, and saves. */
  join(): () => void {
    this.isPresent = true;
    const unregister = registerReleaseHandler(this.panelId, (chatId) => this.release(chatId));
    if (this.state.chatId !== UNLOADED) claimChat(this.panelId, this.state.chatId);
    return () => {
      this.isPresent = false;
      unregister();
      void this.leave();
    };
  }

  private async leave(): Promise<void> {
    await this.finish();
    if (!this.isPresent) releasePanel(this.panelId);
  }

  /** Ends what runs, and saves. */
  private async finish(): Promise<void> {
    const { activity } = this.state;
    try {
      // The lock stays taken until the host has stopped, so that no other panel hears this answer.
      await activity?.stop();
      await activity?.over;
      await this.saver.flush();
    } catch (error) {
      console.error(`[Chat] ${messageOf(error)}`);
    }
  }

  /** Whether the host's events are for this panel. */
  isAddressed(): boolean {
    return holdsAnsweringLock(this.panelId, this.options.variant === "side");
  }

  /** Shows a project's conversation: the wanted one, or the latest that no other panel shows. */
  open(project: ChatProject, wanted?: string): Promise<void> {
    this.loading = this.load(project, wanted).finally(() => {
      if (this.opened === project) this.loading = null;
    });
    return this.loading;
  }

  private async load(project: ChatProject, wanted?: string): Promise<void> {
    const { projectId } = project;
    if (wanted) claimChat(this.panelId, wanted);
    this.opened = project;
    await this.finish();
    if (this.opened !== project) return;
    this.saver.reset();
    this.project = project;
    this.store.setState({ chatId: UNLOADED, messages: [], sessions: [] });
    if (projectId === "") return;
    const firstId = `default-${projectId}`;
    const isInOtherWindow = await chatsOfOtherWindows();
    try {
      const sessions =
        (await loadChatIndex(projectId)) ??
        (await updateChatIndex(projectId, (entries) =>
          entries.length > 0 ? entries : [{ id: firstId, title: NEW_TITLE, timestamp: Date.now() }],
        ));
      const free = sessions.find(({ id }) => !isChatOwnedElsewhere(id, this.panelId) && !isInOtherWindow(id));
      const chatId = wanted ?? free?.id ?? (sessions.length > 0 ? newChatId() : firstId);
      const messages = await loadTranscript(projectId, chatId);
      if (this.opened !== project) return;
      this.store.setState({ sessions });
      if (isInOtherWindow(chatId)) this.show(newChatId(), [systemNote(IN_OTHER_WINDOW)]);
      else this.show(chatId, messages);
    } catch (error) {
      if (this.opened !== project) return;
      // What could not be read stays as it is: the user goes on in a conversation of its own.
      this.show(newChatId(), [systemNote(`The saved conversation could not be read. ${messageOf(error)}`)]);
    }
  }

  private show(chatId: string, messages: readonly ChatMessage[]): void {
    this.saver.reset();
    this.store.setState({ chatId, messages });
    claimChat(this.panelId, chatId);
  }

  private titleOf(chatId: string): string {
    return this.state.sessions.find((entry) => entry.id === chatId)?.title || "Chat";
  }

  /** Adds messages to the end. */
  append(...added: ChatMessage[]): void {
    this.store.setState((state) => ({ messages: [...state.messages, ...added] }));
    this.saver.changed();
    // At once: while an answer is written, no pause comes in which what the user asked would be saved.
    this.saver.flush().catch(() => undefined);
    void this.listAsActive();
  }

  /** Changes one message, wherever it stands; nothing when it is gone. */
  update(id: string, change: (message: ChatMessage) => ChatMessage): void {
    const { messages } = this.state;
    const index = messages.findLastIndex((message) => message.id === id);
    const message = messages[index];
    if (!message) return;
    this.store.setState({ messages: messages.with(index, change(message)) });
    this.saver.changed();
  }

  private async listAsActive(): Promise<void> {
    const { chatId, messages } = this.state;
    const { project } = this;
    try {
      const sessions = await updateChatIndex(project.projectId, (entries) =>
        withActiveChat(entries, chatId, messages),
      );
      if (this.project !== project) return;
      this.store.setState({ sessions });
      if (this.state.chatId === chatId) this.options.onMeta({ chatId, title: this.titleOf(chatId) });
    } catch (error) {
      console.error(`[Chat] index save failed: ${messageOf(error)}`);
    }
  }

  /** An empty conversation. It is stored with its first message. */
  startNew(): void {
    const chatId = newChatId();
    this.show(chatId, []);
    this.options.onMeta({ chatId, title: NEW_TITLE });
  }

  /** Saves, and answers whether the panel may show something else now. */
  private async putAway(): Promise<boolean> {
    if (this.state.activity) return false;
    try {
      await this.saver.flush();
      return true;
    } catch {
      // The saver has said so; the conversation stays, since it is nowhere else.
      return false;
    }
  }

  async startNewAfterSaving(): Promise<void> {
    if (await this.putAway()) this.startNew();
  }

  async switchTo(chatId: string): Promise<void> {
    const { projectId } = this.project;
    if (chatId === this.state.chatId || projectId === "") return;
    if ((await chatsOfOtherWindows())(chatId)) return this.say(IN_OTHER_WINDOW);
    if (isChatOwnedElsewhere(chatId, this.panelId)) {
      if (!isChatInSidePanel(chatId)) {
        this.options.onOpenInTab({ chatId, title: this.titleOf(chatId) });
        return;
      }
      if (!(await requestChatRelease(chatId, this.panelId))) {
        this.append(
          systemNote(
            "That chat is answering in the side panel right now. Open it there, or pick it again when the answer finishes.",
          ),
        );
        return;
      }
    }
    if (!(await this.putAway())) return;
    try {
      this.show(chatId, await loadTranscript(projectId, chatId));
      this.options.onMeta({ chatId, title: this.titleOf(chatId) });
    } catch (error) {
      this.say(`"${this.titleOf(chatId)}" could not be opened. ${messageOf(error)}`);
    }
  }

  /** Another panel asks for a conversation. */
  private async release(chatId: string): Promise<boolean> {
    if (chatId !== this.state.chatId) return true;
    if (!(await this.putAway())) return false;
    this.startNew();
    return true;
  }

  /** Moves the conversation from the side panel to a tab. */
  async moveToTab(): Promise<void> {
    const { chatId } = this.state;
    const title = this.titleOf(chatId);
    if (!(await this.putAway())) return;
    this.startNew();
    this.options.onOpenInTab({ chatId, title });
  }

  async remove(chatId: string): Promise<void> {
    const { projectId, projectDir } = this.project;
    if ((await chatsOfOtherWindows())(chatId)) return this.say(IN_OTHER_WINDOW);
    // No panel goes on with it, and no save that still waits brings it back.
    if (!(await requestChatRelease(chatId, this.panelId))) {
      this.say("That chat is answering right now. Delete it when the answer finishes.");
      return;
    }
    if (chatId === this.state.chatId) this.startNew();
    try {
      await eraseTranscript(projectId, chatId);
      await bridge().aiDeleteSessionArtifacts?.({ chatId, projectDir });
      await bridge().researchDeleteSessionInsights?.({ projectId, sessionId: chatId });
      const sessions = await updateChatIndex(projectId, (entries) =>
        entries.filter((entry) => entry.id !== chatId),
      );
      this.store.setState({ sessions });
    } catch (error) {
      this.say(`The conversation could not be deleted. ${messageOf(error)}`);
    }
  }

  /** Keeps only what stands before this message. */
  async cutBefore(index: number): Promise<void> {
    this.store.setState((state) => ({ messages: withoutWaiting(state.messages.slice(0, index)) }));
    this.saver.changed();
    await this.saver.flush();
  }
}

function newChatId(): string {
  return String(Date.now());
}
