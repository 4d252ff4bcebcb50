/*
 * Starts a connection to a language server for the open file after a short delay and mirrors its
 * status into React state. One effect owns the connection: it acquires it, subscribes to it, and
 * gives both up when the file, grammar or project changes.
 */
import type { Extension } from "@codemirror/state";
import { useEffect, useRef, useState } from "react";
import { messageOf } from "../../../shared/bridge/bridge";
import type { GrammarName } from "../../../shared/editor/languages";
import { lspLanguageForGrammar, lspLanguageId, type LspStatus } from "./status";

/** Tabs that are only passed through start no servers. */
const START_AFTER = 300;

interface EditedFile {
  filePath?: string;
  projectId: string;
  projectDir?: string;
  grammar?: GrammarName;
}

/** Connects an editor to its language's server, and tells how that stands. */
export function useLanguageServer(
  { filePath, projectId, projectDir, grammar }: EditedFile,
  notice: (text: string) => void,
): { status: LspStatus | null; extension: Extension | null } {
  const [server, setServer] = useState<{ status: LspStatus | null; extension: Extension | null }>(NONE);
  // Holds the newest callback, so that a new one on a later render does not restart the
  // connection.
  const latestNotice = useRef(notice);
  useEffect(() => {
    latestNotice.current = notice;
  });

  useEffect(() => {
    const language = lspLanguageForGrammar(grammar);
    if (!language || !filePath || !projectDir) return;
    let leave = (): void => undefined;
    let isCurrent = true;
    async function connect(): Promise<void> {
      const { connectLanguageServer } = await import("./connection");
      // The cleanup may have run while the module loaded, and nothing would then release the
      // connection. No await follows, so `leave` is in place before a cleanup can run.
      const connection = isCurrent ? connectLanguageServer(language!, projectId, projectDir!) : null;
      if (!connection) return;
      connection.acquire();
      connection.notice = (text) => latestNotice.current(text);
      const unsubscribe = connection.subscribe((status) =>
        setServer({
          status,
          extension: connection.extensionFor(filePath!, lspLanguageId(language!, filePath!)),
        }),
      );
      leave = () => {
        unsubscribe();
        connection.release();
      };
    }
    const timer = setTimeout(() => {
      connect().catch((error: unknown) => {
        const text = `Language server client could not be loaded: ${messageOf(error)}`;
        if (isCurrent) setServer({ status: { kind: "failed", text }, extension: null });
      });
    }, START_AFTER);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
      leave();
      // Otherwise the next file would keep the former one's extension until its own connection
      // reports.
      setServer(NONE);
    };
  }, [grammar, filePath, projectId, projectDir]);
  return server;
}

/**
 * One shared object, so that setting it again while it is already the state causes no change.
 */
const NONE = { status: null, extension: null };
