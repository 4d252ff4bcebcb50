import { useEffect } from "react";
import { subscribeChatInsert, takeQueuedChatText } from "../../shared/chat/insertQueue";
import type { ChatController } from "./ChatController";

const OPENED = 100;
const RETURNED = 150;

/** Puts the keyboard where the user writes: when the panel opens, and when the window is back in front. */
export function useComposerFocus(controller: ChatController, isReady: boolean): void {
  useEffect(() => {
    const focus = (): void => controller.composer.current?.focus();
    window.addEventListener("focus-chat", focus);
    if (!isReady) return () => window.removeEventListener("focus-chat", focus);
    let timer = setTimeout(focus, OPENED);
    const onReturn = (): void => {
      clearTimeout(timer);
      timer = setTimeout(focus, RETURNED);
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
