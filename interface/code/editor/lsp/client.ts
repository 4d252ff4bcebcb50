/*
 * Puts together the client for one server and the extensions that its editors get. Python has its
 * own sources for completions and problems and goes without the lint gutter, while other languages
 * use the library's server-backed ones. Changes of the text are passed on to the client, which
 * holds back hover questions while the user types.
 */
import { autocompletion } from "@codemirror/autocomplete";
import { lintGutter } from "@codemirror/lint";
import { hoverTooltips, serverCompletion, serverDiagnostics, signatureHelp } from "@codemirror/lsp-client";
import { Prec } from "@codemirror/state";
import { EditorView, keymap } from "@codemirror/view";
import type { LspLanguage } from "../../../../bridge/lsp";
import { pythonCompletions } from "./completion";
import { openPlace } from "./definition";
import { sanitizeDocHtml } from "./documentation";
import { pathToFileUri } from "./fileUris";
import { MultiViewWorkspace } from "./MultiViewWorkspace";
import { HOVER_AFTER, PatientClient } from "./PatientClient";
import { projectProblems } from "./projectProblems";
import { LABELS } from "./status";

/**
 * In ms. For hovers and signatures, PatientClient turns the failure that follows into an empty
 * answer.
 */
const REQUEST_TIMEOUT = 20_000;

interface ClientOptions {
  language: LspLanguage;
  projectDir: string;
  initializationOptions: unknown;
  notice(text: string): void;
}

/** What editors show of a server: completions, documentation, signatures and problems. */
export function createClient({ language, projectDir, initializationOptions, notice }: ClientOptions) {
  const isPython = language === "python";
  // The extensions below refer to this constant, which works because they use it after the
  // constructor has returned. `workspace` is called during construction and therefore takes the
  // client from its argument.
  const client: PatientClient = new PatientClient({
    rootUri: pathToFileUri(projectDir),
    initializationOptions,
    timeout: REQUEST_TIMEOUT,
    sanitizeHTML: (html) => sanitizeDocHtml(html),
    workspace: (client) => {
      const workspace = new MultiViewWorkspace(client);
      // The workspace passes a file but no line, so the file opens at its first one.
      workspace.onDisplay = (uri) => openPlace(uri, 0);
      return workspace;
    },
    notificationHandlers: {
      "window/showMessage": (_client, { type, message }: { type?: number; message?: string }) => {
        // 1 and 2 are the protocol's numbers for errors and warnings. Other messages are dropped,
        // since returning true marks them as handled too.
        if (type === 1 || type === 2) notice(`${LABELS[language]}: ${message}`);
        return true;
      },
    },
    extensions: [
      EditorView.updateListener.of(({ docChanged }) => {
        if (docChanged) client.noteChange();
      }),
      isPython ? autocompletion({ override: [pythonCompletions] }) : serverCompletion({ override: true }),
      hoverTooltips({ hoverTime: HOVER_AFTER }),
      signatureHelp(),
      // After the list of completions, which the same key closes.
      Prec.low(keymap.of([{ key: "Escape", run: (view) => client.closeSignature(view) }])),
      isPython ? projectProblems() : serverDiagnostics(),
      // Ruff's check of Python comes with marks beside the lines; here they stand in the same place.
      isPython ? [] : Prec.low(lintGutter()),
    ],
  });
  return client;
}
