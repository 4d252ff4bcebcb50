/*
 * Draws the bottom row: language, cursor position, notices, and how ruff and the language server
 * stand. The server's status has two places: until it is ready its text stands on the left, and
 * once ready a shortened text stands on the right with the full one in the tip. Position reads the
 * editor through its own subscriptions, apart from the rest of the bar.
 */
import { SquareTerminal } from "lucide-react";
import { classNames } from "../../shared/controls";
import { openGoToLine } from "./goToLine";
import { selectionLineSpan } from "./lines";
import type { LspStatus } from "./lsp/status";
import type { RuffStatus } from "./ruff/useRuff";
import type { CodePane } from "./useCodePane";
import { useEditorValue, type LiveEditor } from "./useLiveEditor";

/** Where the cursor is, and how the services behind the editor stand. */
export function EditorStatusBar({ pane }: { pane: CodePane }) {
  const { editor, language, notice, terminal } = pane;
  // Without a status neither place shows. The shortened text drops everything up to the first
  // colon, so "Server: main" becomes "main"; a text without a colon stays whole.
  const server = pane.server.status;
  return (
    <footer className="flex h-6 shrink-0 items-center gap-3 overflow-hidden border-t border-hairline bg-paper px-3 text-[11px] whitespace-nowrap text-soft">
      <span>{language.label}</span>
      <Position editor={editor} />
      {language.run === "python" && <RuffNote status={pane.ruff.status} />}
      {server && server.kind !== "ready" && (
        <span
          data-tip={server.text}
          className={classNames(
            "min-w-0 truncate",
            (server.kind === "failed" || server.kind === "slow") && "text-amber-700",
          )}
        >
          {server.text}
        </span>
      )}
      <span role="status" className="min-w-0 truncate text-ink">
        {notice}
      </span>
      <span className="flex-1" />
      {server?.kind === "ready" && (
        <span data-tip={`${server.text} — completion, hover, F12 go to definition${runsHow(server)}`}>
          {server.text.replace(/^[^:]*: */, "")}
        </span>
      )}
      {!terminal.isOpen && (
        <button
          type="button"
          onClick={pane.toggleTerminal}
          className="flex items-center gap-1 rounded hover:text-ink"
        >
          <SquareTerminal size={12} aria-hidden />
          Terminal
        </button>
      )}
      <span>Spaces: {language.tabSize}</span>
      <span>UTF-8</span>
    </footer>
  );
}

/**
 * The separator is part of the result, so an absent backend adds nothing to the tip. "host" gives
 * " · runs unconfined", and another name such as "box" gives " · runs confined (box)".
 */
function runsHow({ backend }: LspStatus): string {
  if (!backend) return "";
  return ` · runs ${backend === "host" ? "unconfined" : `confined (${backend})`}`;
}

/**
 * The selectors return plain strings and numbers, which compare by value; a fresh object would
 * look changed each time.
 */
function Position({ editor }: { editor: LiveEditor }) {
  const place = useEditorValue(
    editor,
    ({ doc, selection: { main } }) => {
      // The head is the end of the selection that moves. Offsets count from 0 and columns from 1:
      // with a line starting at 20 and the head at 24, this shows Col 5. A tab counts as one
      // column.
      const line = doc.lineAt(main.head);
      return `Ln ${line.number}, Col ${main.head - line.from + 1}`;
    },
    "",
  );
  // An empty document still has one line.
  const lines = useEditorValue(editor, ({ doc }) => doc.lines, 1);
  const selected = useEditorValue(
    editor,
    (state) => {
      const { main } = state.selection;
      const { first, last } = selectionLineSpan(state, main);
      return main.empty ? 0 : last - first + 1;
    },
    0,
  );
  return (
    <>
      <button
        type="button"
        data-tip="Go to line  (Ctrl+G) — F3 / Shift+F3 find the next / previous match"
        onClick={() => editor.view && openGoToLine(editor.view)}
        className="rounded tabular-nums hover:text-ink"
      >
        {place}
      </button>
      <span className="tabular-nums">{lines} lines</span>
      {selected > 0 && <span className="tabular-nums">{selected} selected</span>}
    </>
  );
}

/**
 * Speaks up only when checking is not available or has failed.
 */
function RuffNote({ status }: { status: RuffStatus }) {
  switch (status.kind) {
    case "missing":
      return (
        <span data-tip="Ruff is part of the project's Python environment. Reopen the project to install it, or run  python -m pip install ruff  in the terminal.">
          No error-checking: ruff is not installed
        </span>
      );
    case "large":
      return <span>Too large to check as you type</span>;
    case "error":
      return (
        <span data-tip={status.text} className="min-w-0 truncate text-amber-700">
          Ruff: {status.text}
        </span>
      );
    // Other states need no words here, so the bar stays free for the rest.
    default:
      return null;
  }
}
