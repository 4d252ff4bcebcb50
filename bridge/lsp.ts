import type { Remover } from "./outcome";

export type LspLanguage = "python" | "cpp" | "rust" | "julia" | "r";

export interface LspStartAnswer {
  ok: boolean;
  key?: string;
  /** "missing" and "no-project" mean that there is no server for this file. */
  reason?: string;
  message?: string;
  initializationOptions?: unknown;
  serverName?: string;
  backend?: string;
}

export interface LspBridge {
  lspStart(request: {
    language: LspLanguage;
    projectId: string;
    projectDir: string;
    token: string;
  }): Promise<LspStartAnswer>;
  /** True when delivered. The message is bare JSON text. */
  lspSend(key: string, json: string): Promise<boolean>;
  lspStop(key: string): Promise<void>;
  onLspMessage(callback: (packet: { key: string; message: string }) => void): Remover;
  onLspExit(callback: (exit: { key: string; token: string; kind: string; message: string }) => void): Remover;
}
