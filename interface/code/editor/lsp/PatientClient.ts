import { LSPClient, showSignatureHelp } from "@codemirror/lsp-client";
import type { EditorView } from "@codemirror/view";

/** How long the pointer rests on a name before its documentation shows, in ms. */
export const HOVER_AFTER = 400;

/**
 * Keeps questions from a server that nobody waits for. It answers one after the other, so that each of them
 * would hold up the completions.
 */
export class PatientClient extends LSPClient {
  private typedAt = 0;
  private hover: { question: string; answer: Promise<unknown> } | null = null;
  private isClosingSignature = false;

  /** To be told of each change of a text that the client serves. */
  noteChange(): void {
    this.typedAt = Date.now();
    this.hover = null;
  }

  override request<Result>(method: string, params: unknown): Promise<Result> {
    switch (method) {
      case "textDocument/hover":
        return this.askOnce(method, params) as Promise<Result>;
      case "textDocument/signatureHelp":
        return this.signatureFor(params) as Promise<Result>;
      default:
        return super.request(method, params);
    }
  }

  /** The component takes a signature away only when it hears that there is none. */
  closeSignature(view: EditorView): boolean {
    if (!view.dom.querySelector(".cm-lsp-signature-tooltip")) return false;
    this.isClosingSignature = true;
    return showSignatureHelp(view);
  }

  private async signatureFor(params: unknown): Promise<unknown> {
    if (!this.isClosingSignature) return this.askOrNull("textDocument/signatureHelp", params);
    this.isClosingSignature = false;
    return null;
  }

  /** While an answer is on its way, the component asks the same again with each change of the editor. */
  private askOnce(method: string, params: unknown): Promise<unknown> {
    if (Date.now() - this.typedAt < HOVER_AFTER) return Promise.resolve(null);
    const question = JSON.stringify(params);
    if (this.hover?.question === question) return this.hover.answer;
    const hover = { question, answer: this.askOrNull(method, params) };
    this.hover = hover;
    void hover.answer.then(() => {
      if (this.hover === hover) this.hover = null;
    });
    return hover.answer;
  }

  /** The component leaves failures to nobody. A server that is slow or gone has nothing to show. */
  private askOrNull(method: string, params: unknown): Promise<unknown> {
    return super.request<unknown, unknown>(method, params).catch(() => null);
  }
}
