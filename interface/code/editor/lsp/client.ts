import {
  hoverTooltips,
  LSPClient,
  serverCompletion,
  serverDiagnostics,
  signatureHelp,
} from "@codemirror/lsp-client";
import type { LspLanguage } from "../../../../bridge/lsp";
import { openPlace } from "./definition";
import { sanitizeDocHtml } from "./documentation";
import { pathToFileUri } from "./fileUris";
import { MultiViewWorkspace } from "./MultiViewWorkspace";
import { projectProblems } from "./projectProblems";
import { LABELS } from "./status";

const REQUEST_TIMEOUT = 20_000;
const HOVER_AFTER = 400;

interface ClientOptions {
  language: LspLanguage;
  projectDir: string;
  initializationOptions: unknown;
  notice(text: string): void;
}

/** What editors show of a server: completions, documentation, signatures and problems. */
export function createClient({ language, projectDir, initializationOptions, notice }: ClientOptions) {
  return new PatientClient({
    rootUri: pathToFileUri(projectDir),
    initializationOptions,
    timeout: REQUEST_TIMEOUT,
    sanitizeHTML: (html) => sanitizeDocHtml(html),
    workspace: (client) => {
      const workspace = new MultiViewWorkspace(client);
      workspace.onDisplay = (uri) => openPlace(uri, 0);
      return workspace;
    },
    notificationHandlers: {
      "window/showMessage": (_client, { type, message }: { type?: number; message?: string }) => {
        if (type === 1 || type === 2) notice(`${LABELS[language]}: ${message}`);
        return true;
      },
    },
    extensions: [
      serverCompletion({ override: true }),
      hoverTooltips({ hoverTime: HOVER_AFTER }),
      signatureHelp(),
      language === "python" ? projectProblems() : serverDiagnostics(),
    ],
  });
}

/**
 * While the user types, the component asks for signatures and leaves failures to nobody. A server that is
 * slow or gone then has none to show.
 */
class PatientClient extends LSPClient {
  override async request<Result>(method: string, params: unknown): Promise<Result> {
    try {
      return await super.request<unknown, Result>(method, params);
    } catch (error) {
      if (method === "textDocument/signatureHelp") return null as Result;
      throw error;
    }
  }
}
