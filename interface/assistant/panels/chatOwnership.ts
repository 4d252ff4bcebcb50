import { useSyncExternalStore } from "react";
import { releaseAnsweringLock } from "./answeringLock";
import { subscribeOwnership, tellOwnership } from "./listeners";
import { holdChats } from "./otherWindows";

/** A conversation is shown in one panel at most. */
const owners = new Map<string, string>();
let version = 0;

/** Answers whether the panel lets the conversation go. */
type ReleaseHandler = (chatId: string) => Promise<boolean>;
const handlers = new Map<string, ReleaseHandler>();

function changed(): void {
  version += 1;
  holdChats(owners.keys());
  tellOwnership();
}

/** The panel shows this conversation now, and no other. */
export function claimChat(panelId: string, chatId: string): void {
  for (const [chat, owner] of owners) if (owner === panelId) owners.delete(chat);
  owners.set(chatId, panelId);
  changed();
}

/** For a panel that goes away. */
export function releasePanel(panelId: string): void {
  const owned = [...owners].filter(([, owner]) => owner === panelId);
  for (const [chat] of owned) owners.delete(chat);
  if (owned.length > 0) changed();
  releaseAnsweringLock(panelId);
}

export function isChatOwnedElsewhere(chatId: string, panelId: string): boolean {
  return (owners.get(chatId) ?? panelId) !== panelId;
}

export function isChatInSidePanel(chatId: string): boolean {
  return owners.get(chatId)?.startsWith("side-") ?? false;
}

export function registerReleaseHandler(panelId: string, handler: ReleaseHandler): () => void {
  handlers.set(panelId, handler);
  return () => {
    if (handlers.get(panelId) === handler) handlers.delete(panelId);
  };
}

/** Asks the panel that shows a conversation to give it up. */
export async function requestChatRelease(chatId: string, panelId: string): Promise<boolean> {
  const owner = owners.get(chatId);
  if (owner === undefined || owner === panelId) return true;
  const isReleased = (await handlers.get(owner)?.(chatId)) ?? false;
  if (isReleased && owners.get(chatId) === owner) {
    owners.delete(chatId);
    changed();
  }
  return isReleased;
}

/** Draws the component again when conversations change panels. */
export function useChatOwnership(): number {
  return useSyncExternalStore(subscribeOwnership, () => version);
}
