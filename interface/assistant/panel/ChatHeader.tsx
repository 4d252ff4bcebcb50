/*
 * Draws the bar above a conversation, with the model switch and the buttons that start, clear,
 * list, move and close chats. It reads two facts from the session's store, whether something is
 * running and whether there are messages, and disables buttons by them. Clicks go straight to the
 * session or the controller.
 */
import { Eraser, PanelTopOpen, SquarePen, X } from "lucide-react";
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { IconButton } from "../../shared/controls";
import { AppLogo } from "../../shared/icons/AppLogo";
import type { ChatController } from "./ChatController";
import { SessionsList } from "./SessionsList";

const WAIT = "Wait for the answer to finish, or stop it first";

export function ChatHeader({
  controller,
  modelSwitch,
  canOpenInTab,
  onClose,
}: {
  controller: ChatController;
  /**
   * Made by the panel, which keeps a ref to the select inside and can open it from elsewhere.
   */
  modelSwitch: ReactNode;
  canOpenInTab: boolean;
  /** Only the side panel closes. */
  onClose?: () => void;
}) {
  const { session } = controller;
  // The selector gives a boolean, so the header is drawn again when work starts or ends, not with
  // each change to the activity.
  const isBusy = useStore(session.store, (state) => state.activity !== null);
  // An empty chat has no context to clear and nothing to move to a tab, but New Chat stays
  // available.
  const isEmpty = useStore(session.store, (state) => state.messages.length === 0);
  return (
    <header className="@container flex h-10 shrink-0 items-center gap-1 border-b border-hairline pr-2 pl-3">
      <AppLogo size={14} />
      <h2 className="mr-1 font-semibold @max-xs:sr-only">Quillmar</h2>
      <div className="min-w-0 flex-1">{modelSwitch}</div>
      <IconButton
        small
        icon={SquarePen}
        label={isBusy ? WAIT : "New Chat"}
        disabled={isBusy}
        onClick={() => void session.startNewAfterSaving()}
      />
      <IconButton
        small
        icon={Eraser}
        label="Clear Model Context"
        disabled={isBusy || isEmpty}
        onClick={controller.clearContext}
      />
      <SessionsList session={session} isBusy={isBusy} />
      {canOpenInTab && (
        <IconButton
          small
          icon={PanelTopOpen}
          label={
            isBusy ? "Wait for the answer to finish, then open this chat in a tab" : "Open this chat in a tab"
          }
          disabled={isBusy || isEmpty}
          onClick={() => void session.moveToTab()}
        />
      )}
      {onClose && <IconButton small icon={X} label="Close" onClick={onClose} />}
    </header>
  );
}
