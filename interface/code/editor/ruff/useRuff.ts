/*
 * Connects an editor to ruff through the bridge: lint answers with diagnostics, and format
 * rewrites the text. Both remember the document they sent, because typing can go on while ruff
 * works, and change the view only if that document still applies. lint keeps status up to date,
 * while format sets it only when ruff is missing and tells everything else through notice.
 */
import type { Diagnostic } from "@codemirror/lint";
import type { EditorView } from "@codemirror/view";
import { useCallback, useEffect, useRef, useState } from "react";
import { bridge, messageOf } from "../../../shared/bridge/bridge";
import { applyEdit } from "../../../shared/editor";
import { diffToChanges } from "../proposals/changes";
import { ruffToDiagnostics } from "./findings";

export interface RuffStatus {
  kind: "ok" | "missing" | "large" | "error";
  text?: string;
}

interface RuffSubject {
  projectId: string;
  projectDir?: string;
  filePath?: string;
}

const OK: RuffStatus = { kind: "ok" };

/** Checks and formats Python text with ruff. */
export function useRuff(subject: RuffSubject, notice: (text: string) => void) {
  const [status, setStatus] = useState(OK);
  const [isFormatting, setIsFormatting] = useState(false);
  const latest = useRef(subject);
  // Runs after every render, so ask reads the newest subject although ask and lint keep the same
  // identity between renders.
  useEffect(() => {
    latest.current = subject;
  });

  const ask = useCallback(async (mode: "check" | "format", source: string) => {
    const { projectId, projectDir = "", filePath = "" } = latest.current;
    return bridge().pythonRuff?.({ projectId, projectDir, filePath, source, mode });
  }, []);

  const change = useCallback((next: RuffStatus) => {
    // Keeps the old object when kind and text are equal, so a check with the same outcome does not
    // count as a new state.
    setStatus((now) => (now.kind === next.kind && now.text === next.text ? now : next));
  }, []);

  const lint = useCallback(
    async (text: string, view: EditorView): Promise<Diagnostic[]> => {
      const { doc } = view.state;
      const answer = await ask("check", text);
      if (!answer) return [];
      if (!answer.available) change({ kind: "missing" });
      else if (answer.success) change(OK);
      else
        change(answer.tooLarge ? { kind: "large" } : { kind: "error", text: answer.error || "ruff failed" });
      if (!answer.success) return [];
      return ruffToDiagnostics(text, answer.diagnostics ?? []).map(({ fix, ...problem }) => ({
        ...problem,
        actions: fix && [
          {
            name: fix.label,
            apply: (view) => {
              // The offsets of the fix belong to the checked text. eq compares content, so the fix
              // still applies after an edit that was undone.
              if (view.state.doc.eq(doc)) applyEdit(view, fix.changes, "input.fix");
            },
          },
        ],
      }));
    },
    [ask, change],
  );

  /** Says what came of it. */
  async function formatted(view: EditorView): Promise<string> {
    const { doc } = view.state;
    const text = doc.toString();
    const answer = await ask("format", text);
    // No answer at all counts as missing here, whereas lint leaves the status alone in that case.
    if (!answer?.available) {
      change({ kind: "missing" });
      return "Format needs ruff, which is not installed in this project yet.";
    }
    if (!answer.success || answer.text === undefined) {
      return `Not formatted: ${answer.error || "ruff failed"}`;
    }
    const { diff } = await import("@codemirror/merge");
    // Compares identity: documents are immutable, so an edit yields another object. The test must
    // follow the import, which is the last wait; from here to applyEdit nothing else can run.
    if (view.state.doc !== doc) return "The file changed while formatting. Press Format again.";
    if (answer.text === text) return "Already formatted";
    applyEdit(view, diffToChanges(diff(text, answer.text, { timeout: 500 }), answer.text), "format");
    return "Formatted";
  }

  async function format(view: EditorView | null): Promise<void> {
    if (!view || isFormatting) return;
    setIsFormatting(true);
    try {
      notice(await formatted(view));
    } catch (failure) {
      notice(`Not formatted: ${messageOf(failure) || "ruff failed"}`);
    } finally {
      // Also reached after a failure; otherwise format would return at its first line from then
      // on.
      setIsFormatting(false);
    }
  }

  return { status, isFormatting, lint, format };
}
