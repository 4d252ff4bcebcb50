import type { ChatHostProps, ChatTitle } from "../../assistant";
import { openSettings } from "../settings/useSettings";
import { useProjects } from "../projects/useProjects";
import { tabs, useTabs } from "../tabs/useTabs";
import { openFile, openUrl } from "../workspace/openThings";

/** What a conversation needs of the application, in the side panel as in a tab. */
export function useChatHost(): ChatHostProps {
  const projectId = useProjects((state) => state.active?.id ?? "");
  const projectDir = useProjects((state) => state.folder ?? "");
  return {
    projectId,
    projectDir,
    onOpenFile: openFile,
    onOpenUrl: openUrl,
    onOpenInTab: openChatTab,
    onOpenSettings: openProviders,
  };
}

function openProviders(): void {
  openSettings("providers");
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
