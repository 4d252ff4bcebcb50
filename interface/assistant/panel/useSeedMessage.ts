/*
 * Takes a handed-over message in two steps: one effect accepts it and clears it at its owner, the
 * other sends a user's text after a short delay.
 */
import { useEffect, useState } from "react";
import { useStore } from "zustand";
import { nextMessageId } from "../conversation/messages";
import type { ChatController } from "./ChatController";
import type { ChatPanelProps } from "./props";

const SEND_DELAY = 300;

/** Takes a message that another part of the workspace hands to the side panel, once it can. */
export function useSeedMessage(
  controller: ChatController,
  { isOpen, initialMessage, onClearInitial }: ChatPanelProps,
): void {
  const { session } = controller;
  const isReady = useStore(session.store, (state) => state.chatId !== "default" && !state.activity);
  const [question, setQuestion] = useState<string | null>(null);
  const canTake = isOpen && isReady;

  useEffect(() => {
    if (!canTake || !initialMessage) return;
    // Kept in state, because `onClearInitial` may take the prop away before the delay is over.
    if (initialMessage.role === "user") setQuestion(initialMessage.content);
    else session.append({ ...initialMessage, id: nextMessageId() });
    onClearInitial?.();
  }, [canTake, initialMessage, onClearInitial, session]);

  useEffect(() => {
    if (!canTake || question === null) return;
    const timer = setTimeout(() => {
      setQuestion(null);
      controller.send(question);
    }, SEND_DELAY);
    // If the panel closes or becomes busy in the meantime, the timer goes but the question stays,
    // and the wait starts again once it can be taken.
    return () => clearTimeout(timer);
  }, [canTake, question, controller]);
}
