import type { ChatHostProps, ChatTitle } from "../../assistant";
import { notice } from "../../shared/notices";
import { useProjects } from "../projects/useProjects";
import { tabs, useTabs } from "../tabs/useTabs";
import { openFile, openUrl } from "../workspace/openThings";
import { updateAIConfig, useAIConfig } from "./useAIConfig";

/** What a conversation needs of the application, in the side panel as in a tab. */
export function useChatHost(): ChatHostProps {
  const aiConfig = useAIConfig();
  const projectId = useProjects((state) => state.active?.id ?? "");
  const projectDir = useProjects((state) => state.folder ?? "");
  return {
    aiConfig,
    projectId,
    projectDir,
    onUpdateConfig: updateAIConfig,
    onOpenFile: openFile,
    onOpenUrl: openUrl,
    onOpenInTab: openChatTab,
    onOpenSettings: () => notice("Settings are not part of this version yet."),
  };
}

/** Brings a conversation's tab to the front, or makes one. */
export function openChatTab({ chatId, title }: ChatTitle): void {
  const open = useTabs.getState().tabs.find((tab) => tab.type === "chat" && tab.chatId === chatId);
  if (open) tabs.activate(open.id);
  else tabs.open({ id: `chat:${chatId}`, title: title || "Chat", type: "chat", chatId });
}

export function openNewChat(): void {
  openChatTab({ chatId: String(Date.now()), title: "New Chat" });
}
