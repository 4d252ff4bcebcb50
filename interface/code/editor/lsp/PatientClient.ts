import { LSPClient } from "@codemirror/lsp-client";

/**
 * While the user types, the component asks for signatures and leaves failures to nobody. A server that is
 * slow or gone then has none to show.
 */
export class PatientClient extends LSPClient {
  override async request<Result>(method: string, params: unknown): Promise<Result> {
    try {
      return await super.request<unknown, Result>(method, params);
    } catch (error) {
      if (method === "textDocument/signatureHelp") return null as Result;
      throw error;
    }
  }
}
