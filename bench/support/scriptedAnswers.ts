import type { Page } from "@playwright/test";

/**
 * Makes the page's assistant answer every question with this text, in so many pieces. What is measured
 * is the page, so nothing but the page takes part.
 */
export async function answerWith(page: Page, text: string, pieces: number): Promise<void> {
  await page.addInitScript(
    ({ text, pieces }) => {
      const listeners = new Set<(piece: string) => void>();
      const assistant = {
        onAiChatChunk(callback: (piece: string) => void) {
          listeners.add(callback);
          return () => listeners.delete(callback);
        },
        async geminiChatStream() {
          const size = Math.ceil(text.length / pieces);
          for (let at = 0; at < text.length; at += size) {
            for (const tell of listeners) tell(text.slice(at, at + size));
            await new Promise((resolve) => setTimeout(resolve, 4));
          }
          return { text };
        },
      };
      let bridge: object | undefined;
      Object.defineProperty(globalThis, "desktopBridge", {
        get: () => bridge,
        set(value: object) {
          bridge = Object.assign(value, assistant);
        },
      });
    },
    { text, pieces },
  );
}
