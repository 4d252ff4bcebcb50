/*
 * Draws the assistant's conversation in a resizable panel beside the documents. The `useSideChat`
 * store holds whether it is open, its width, its context files and a first message; the panel's
 * callbacks write back through `sideChat`. Ctrl or Cmd with "/" opens it too, except on the home
 * screen. `ChatPanel` is mounted at the first opening and afterwards only shrinks to zero width.
 */
import { useEffect, useRef, useState } from "react";
import { ChatPanel, type ChatTitle } from "../../assistant";
import { PaneBoundary } from "../../shared/boundary/PaneBoundary";
import { subscribeChatInsert } from "../../shared/chat/insertQueue";
import { classNames } from "../../shared/controls";
import { useScreen } from "../workspace/useScreen";
import { openChatTab, useChatHost } from "./useChatHost";
import { useChatWidth } from "./useChatWidth";
import { sideChat, useSideChat } from "./useSideChat";

/** The conversation beside the documents. Once opened it goes on while it is closed. */
export function SideChat() {
  const { isOpen, width, contextFiles, firstMessage } = useSideChat();
  const [wasOpen, setWasOpen] = useState(false);
  // Set during rendering, which React answers by drawing again at once; the check on `wasOpen`
  // keeps that from going on forever. It is never set back, so closing does not unmount the
  // conversation.
  if (isOpen && !wasOpen) setWasOpen(true);
  const frame = useRef<HTMLElement>(null);
  const { isDragging, startDrag } = useChatWidth(frame);
  const host = useChatHost();

  // The chat can be open in the store while the home is on view; then it takes no room and the
  // notices get 0px.
  const isShown = useScreen((state) => isOpen && !state.isHome);
  useEffect(() => {
    // Notices make room for it: they would lie over the message box until they are dismissed.
    document.documentElement.style.setProperty("--side-chat", isShown ? `${width}px` : "0px");
  }, [isShown, width]);
  useEffect(() => subscribeChatInsert(sideChat.open), []);
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent): void {
      // In an editor the same keys turn lines into comments.
      if (event.defaultPrevented) return;
      // `isHome` is read at the moment of the press, so the listener can be added once and still
      // see the present screen.
      if (event.key !== "/" || !(event.ctrlKey || event.metaKey) || useScreen.getState().isHome) return;
      event.preventDefault();
      sideChat.open();
      // Sent on each such press, even when the chat is open already.
      window.dispatchEvent(new CustomEvent("focus-chat"));
    }
    window.addEventListener("keydown", onKeyDown);
    return () => window.removeEventListener("keydown", onKeyDown);
  }, []);

  return (
    <>
      {/* Keeps embedded pages and editors from taking the pointer. */}
      {isDragging && <div className="fixed inset-0 z-50 cursor-col-resize" />}
      <aside
        ref={frame}
        aria-label="Assistant"
        inert={!isOpen}
        style={{ width: isOpen ? width : 0 }}
        className={classNames(
          "overflow-hidden",
          isOpen ? "min-w-[300px] border-l border-hairline" : "opacity-0",
          !isDragging && "transition-opacity duration-[120ms] ease-out",
        )}
      >
        {wasOpen && (
          <PaneBoundary name="The assistant">
            <ChatPanel
              {...host}
              isOpen={isOpen}
              onClose={sideChat.close}
              contextFiles={contextFiles}
              onAddContextFile={sideChat.addFile}
              onRemoveContextFile={sideChat.removeFile}
              initialMessage={firstMessage}
              onClearInitial={sideChat.clearFirstMessage}
              onStartResize={startDrag}
              onOpenInTab={moveToTab}
            />
          </PaneBoundary>
        )}
      </aside>
    </>
  );
}

/**
 * Closing leaves `ChatPanel` mounted behind the new tab, since `wasOpen` stays true.
 */
function moveToTab(chat: ChatTitle): void {
  openChatTab(chat);
  sideChat.close();
}
