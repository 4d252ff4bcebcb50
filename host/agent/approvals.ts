import { randomUUID } from "node:crypto";
import type { Page } from "../family";

/** The questions to the user of one window that wait for an answer. */
export class Approvals {
  private readonly waiting = new Map<string, (isAllowed: boolean) => void>();

  constructor(private readonly page: Pick<Page, "emit">) {}

  /** Answers false when the turn ends first. */
  ask(prompt: string, signal: AbortSignal): Promise<boolean> {
    if (signal.aborted) return Promise.resolve(false);
    const requestId = randomUUID();
    return new Promise((resolve) => {
      const settle = (isAllowed: boolean): void => {
        this.waiting.delete(requestId);
        signal.removeEventListener("abort", refuse);
        resolve(isAllowed);
      };
      const refuse = (): void => settle(false);
      signal.addEventListener("abort", refuse, { once: true });
      this.waiting.set(requestId, settle);
      this.page.emit("onApprovalRequest", { requestId, prompt });
    });
  }

  /** Cards outlive their turn, so answers to questions that nobody asks any more are ignored. */
  answer(requestId: string, isAllowed: boolean): void {
    this.waiting.get(requestId)?.(isAllowed);
  }
}
