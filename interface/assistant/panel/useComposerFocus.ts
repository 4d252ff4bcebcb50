import { useEffect } from "react";
import { subscribeChatInsert, takeQueuedChatText } from "../../shared/chat/insertQueue";
import type { ChatController } from "./ChatController";

const OPENED = 100;
const RETURNED = 150;

/** Whether the keyboard is not in use: after a press on a button, or when nothing has the focus. */
function isKeyboardFree(): boolean {
  const active = document.activeElement;
  if (!active || active === document.body) return true;
  return active.matches("button") && !active.closest("dialog, [role=dialog], [role=menu]");
}

/**
 * Puts the keyboard where the user writes when the panel opens, has answered, or is back in front, unless
 * the user writes elsewhere by then.
 */
export function useComposerFocus(controller: ChatController, isReady: boolean): void {
  useEffect(() => {
    const focus = (): void => controller.composer.current?.focus();
    window.addEventListener("focus-chat", focus);
    const offer = (): void => {
      if (isKeyboardFree()) focus();
    };
    if (!isReady) return () => window.removeEventListener("focus-chat", focus);
    let timer = setTimeout(offer, OPENED);
    const onReturn = (): void => {
      clearTimeout(timer);
      timer = setTimeout(offer, RETURNED);
    };
    window.addEventListener("focus", onReturn);
    return () => {
      clearTimeout(timer);
      window.removeEventListener("focus-chat", focus);
      window.removeEventListener("focus", onReturn);
    };
  }, [controller, isReady]);
}

/** The side panel takes the texts that other panes hand to the chat. */
export function useQueuedTexts(controller: ChatController, isSide: boolean): void {
  useEffect(() => {
    if (!isSide) return;
    const take = (): void => {
      const composer = controller.composer.current;
      if (!composer) return;
      for (const text of takeQueuedChatText()) composer.addPaste(text);
    };
    take();
    return subscribeChatInsert(take);
  }, [controller, isSide]);
}
