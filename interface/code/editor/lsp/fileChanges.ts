import type { LSPClient } from "@codemirror/lsp-client";
import type { LspLanguage } from "../../../../bridge/lsp";
import { bridge } from "../../../shared/bridge/bridge";
import { extensionOfPath, languageForExtension } from "../../../shared/editor/languages";
import { pathToFileUri } from "./fileUris";
import { lspLanguageForGrammar } from "./status";

/** Tells a server of files that changed on the disk: it does not look by itself. Answers a way to stop. */
export function reportFileChanges(client: LSPClient, language: LspLanguage): () => void {
  const remove = bridge().onFsChanged?.((_event, { path }) => {
    if (!path || lspLanguageForGrammar(languageForExtension(extensionOfPath(path)).grammar) !== language) {
      return;
    }
    // The host does not say whether the file is new, and a new one asks for more than a changed one.
    client.notification("workspace/didChangeWatchedFiles", {
      changes: [{ uri: pathToFileUri(path), type: 1 }],
    });
  });
  return () => remove?.();
}
