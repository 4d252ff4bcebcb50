/*
 * Lists the conversations of the session's store in a popover, to switch to one or delete it. The
 * store gives the list, the current id and whether there are messages, while the chat ownership
 * tells which conversations another panel shows. Choosing and deleting go through the session, and
 * the list redraws from what the store holds afterwards. While an answer runs, the current
 * conversation can't be deleted and no other can be opened.
 */
import { History, Trash2 } from "lucide-react";
import { useStore } from "zustand";
import { classNames, IconButton } from "../../shared/controls";
import { Popover } from "../../shared/menus";
import type { ChatSession } from "../conversation/ChatSession";
import { isChatInSidePanel, isChatOwnedElsewhere, useChatOwnership } from "../panels/chatOwnership";

/** The project's conversations, the latest first. */
export function SessionsList({ session, isBusy }: { session: ChatSession; isBusy: boolean }) {
  // The value is not needed, only the subscription: the ownership functions called for each row
  // read plain module state, and a change there would not redraw this list by itself.
  useChatOwnership();
  // The order is the store's own; nothing is sorted here.
  const sessions = useStore(session.store, (state) => state.sessions);
  const current = useStore(session.store, (state) => state.chatId);
  // Selects a boolean, so the list redraws when the conversation turns from empty to not empty,
  // and not for each piece of an answer. The current conversation's delete button stays visible
  // when this is true; the others appear on hover or focus, or with a coarse pointer.
  const hasMessages = useStore(session.store, (state) => state.messages.length > 0);
  return (
    <Popover
      label="Sessions"
      align="end"
      className="w-80"
      trigger={<IconButton small icon={History} label="History" />}
    >
      {(close) => (
        <>
          <h3 className="border-b border-hairline px-3 py-2 font-medium">Sessions</h3>
          <ul className="max-h-96 overflow-y-auto p-1">
            {sessions.map(({ id, title }) => (
              <li
                key={id}
                className={classNames(
                  "group/session flex items-center gap-1 rounded pr-1 hover:bg-emerald-700/8",
                  id === current && "bg-emerald-700/10",
                )}
              >
                <button
                  type="button"
                  aria-current={id === current}
                  disabled={isBusy && id !== current}
                  title={isBusy && id !== current ? "Wait for the answer to finish, or stop it first" : title}
                  onClick={() => {
                    close();
                    void session.switchTo(id);
                  }}
                  className="flex min-w-0 flex-1 px-2 py-1.5 text-left disabled:opacity-50"
                >
                  <span className="truncate">{title}</span>
                  {isChatOwnedElsewhere(id, session.panelId) && (
                    <span className="shrink-0 whitespace-pre text-faint">
                      {" · "}
                      {isChatInSidePanel(id) ? "in the side panel" : "open in a tab"}
                    </span>
                  )}
                </button>
                <IconButton
                  small
                  icon={Trash2}
                  label="Delete this chat"
                  disabled={isBusy && id === current}
                  onClick={() => void session.remove(id)}
                  className={classNames(
                    "group-hover/session:opacity-100 focus-visible:opacity-100 pointer-coarse:opacity-100",
                    !(id === current && hasMessages) && "opacity-0",
                  )}
                />
              </li>
            ))}
            {sessions.length === 0 && <li className="px-2 py-1.5 text-soft">No conversations yet</li>}
          </ul>
        </>
      )}
    </Popover>
  );
}
