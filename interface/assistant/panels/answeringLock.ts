import { tellOwnership } from "./listeners";

/**
 * One panel at a time runs a turn. The host's progress and its questions carry no conversation, so they
 * belong to the panel that holds the lock.
 */
let holder: string | null = null;

export function takeAnsweringLock(panelId: string): boolean {
  if (holder !== null) return holder === panelId;
  holder = panelId;
  tellOwnership();
  return true;
}

export function releaseAnsweringLock(panelId: string): void {
  if (holder !== panelId) return;
  holder = null;
  tellOwnership();
}

export function holdsAnsweringLock(panelId: string, whenFree: boolean): boolean {
  return holder === null ? whenFree : holder === panelId;
}
