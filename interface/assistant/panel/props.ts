import type { ContextFile } from "../attachments/contextFiles";
import type { ChatTitle } from "../conversation/ChatSession";

/** What a conversation needs of the application, wherever it is shown. */
export interface ChatHostProps {
  /** Empty without a project, like the folder. */
  projectId: string;
  projectDir: string;
  onOpenFile(file: { name: string; path: string; type: "file" }): void;
  onOpenUrl(url: string): void;
  /** Opens the settings of the model providers. */
  onOpenSettings(): void;
  /** Brings the tab with this conversation to the front, or makes one. */
  onOpenInTab?(chat: ChatTitle): void;
}

export interface ChatPanelProps extends ChatHostProps {
  variant?: "side" | "tab";
  isOpen: boolean;
  onClose(): void;
  /** The files pinned to the next messages. */
  contextFiles: readonly ContextFile[];
  onAddContextFile(file: ContextFile): void;
  onRemoveContextFile(path: string): void;
  /** A message that another part of the workspace hands over: a user's is sent, others are shown. */
  initialMessage?: { role: "user" | "assistant" | "system"; content: string } | null;
  onClearInitial?(): void;
  /** The user begins to drag the panel's edge. */
  onStartResize(): void;
  /** The conversation of a tab. */
  chatId?: string;
  /** A tab's conversation or its title changed. */
  onChatMeta?(chat: ChatTitle): void;
}
