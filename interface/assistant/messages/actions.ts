import { createContext } from "react";

/** What messages do through their panel. The functions never change, so that messages are not drawn again. */
export interface MessageActions {
  openUrl(url: string): void;
  openFile(file: { name: string; path: string; type: "file" }): void;
  openSettings(): void;
  rewind(messageId: string): void;
  runScript(messageId: string): void;
  rejectScript(messageId: string): void;
  generateReport(messageId: string): void;
}

export const MessageActionsContext = createContext<MessageActions | null>(null);
