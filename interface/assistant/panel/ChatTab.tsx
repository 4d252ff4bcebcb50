/*
 * Runs the chat panel as an always open tab and keeps the pinned files in its own state, where the
 * side panel gets them from its host.
 */
import { useCallback, useState } from "react";
import type { ContextFile } from "../attachments/contextFiles";
import type { ChatTitle } from "../conversation/ChatSession";
import ChatPanel from "./ChatPanel";
import type { ChatHostProps } from "./props";

export interface ChatTabProps extends ChatHostProps {
  chatId: string;
  onChatMeta(chat: ChatTitle): void;
}

/**
 * Fills the close and resize props, which have no use in a tab.
 */
function nothing(): void {}

/** A conversation in a tab, with pinned files of its own. */
export default function ChatTab(props: ChatTabProps) {
  const [files, setFiles] = useState<ContextFile[]>([]);
  // Pinning a path twice returns the same array, so React sees no change and the files are not
  // prepared again.
  const add = useCallback(
    (file: ContextFile) =>
      setFiles((all) => (all.some(({ path }) => path === file.path) ? all : [...all, file])),
    [],
  );
  const remove = useCallback(
    (path: string) => setFiles((all) => all.filter((file) => file.path !== path)),
    [],
  );
  return (
    <ChatPanel
      {...props}
      variant="tab"
      isOpen
      onClose={nothing}
      onStartResize={nothing}
      contextFiles={files}
      onAddContextFile={add}
      onRemoveContextFile={remove}
    />
  );
}
