import { useCallback } from "react";
import { ChatTab, type ChatTitle } from "../../assistant";
import { tabs } from "../tabs/useTabs";
import { useChatHost } from "./useChatHost";

/** A conversation in a tab, which is named after it. */
export function ChatTabPane({ tabId, chatId }: { tabId: string; chatId: string }) {
  const host = useChatHost();
  const rename = useCallback(
    ({ chatId, title }: ChatTitle) => tabs.update(tabId, { chatId, title }),
    [tabId],
  );
  return <ChatTab {...host} chatId={chatId} onChatMeta={rename} />;
}
