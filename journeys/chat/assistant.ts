import type { Page } from "@playwright/test";
import type { TurnAnswer, TurnRequest } from "../../bridge/assistant";

export interface Reply {
  /** Streamed in small pieces. */
  text: string;
  /** Goes on until it is stopped. */
  endless?: boolean;
  /** What else the turn answers with. */
  more?: TurnAnswer;
}

/** Plays the host's part in conversations, so that a journey about the page needs no model. */
export async function playAssistant(page: Page, replies: Reply[]): Promise<void> {
  await page.addInitScript((replies) => {
    const listeners = new Set<(piece: string) => void>();
    const requests: TurnRequest[] = [];
    const turn = { isStopped: false };
    const pause = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 4));
    const assistant = {
      onAiChatChunk(callback: (piece: string) => void) {
        listeners.add(callback);
        return () => listeners.delete(callback);
      },
      async geminiChatStream(request: TurnRequest): Promise<TurnAnswer> {
        const { text, endless, more } = replies[requests.length] ?? { text: "" };
        const end = endless ? Infinity : text.length;
        requests.push(request);
        turn.isStopped = false;
        for (let at = 0; at < end && !turn.isStopped; at += 12) {
          const from = at % text.length;
          for (const tell of listeners) tell(text.slice(from, from + 12));
          await pause();
        }
        return turn.isStopped ? { error: "You stopped it." } : { text, ...more };
      },
      async stopAiGeneration() {
        turn.isStopped = true;
        await pause();
      },
    };
    let bridge: object | undefined;
    Object.defineProperty(globalThis, "desktopBridge", {
      get: () => bridge,
      set(value: object) {
        bridge = Object.assign(value, assistant);
      },
    });
    Object.assign(globalThis, { requests });
  }, replies);
}

/** The turns that the page has asked for. */
export function requestsOf(page: Page): Promise<TurnRequest[]> {
  return page.evaluate(() => (globalThis as unknown as { requests: TurnRequest[] }).requests);
}
