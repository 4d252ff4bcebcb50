/*
 * Draws a floating panel in which the user types an instruction, asks a model to generate, rewrite
 * or explain, and then accepts or discards the answer. The state and the requests live in
 * `useAssist`; the panel picks the task from the selection and renders what the hook returns. An
 * accepted answer goes out through `onInsert` or `onReplaceSelection`, after which `finish` clears
 * the panel and closes it. A rewrite that the subject's `onRequestEdit` takes over shows no answer
 * here: the panel closes, or shows the error that came back.
 */
import { Sparkles, X } from "lucide-react";
import type { KeyboardEvent } from "react";
import { accentPalette, type AccentName } from "../../accents/accents";
import { Button, IconButton, TextArea } from "../../controls";
import { ScientificMarkdown } from "../../text";
import { useAssist, type AssistSubject } from "./useAssist";

interface AiAssistPopoverProps extends AssistSubject {
  open: boolean;
  onClose(): void;
  onInsert(text: string): void;
  /**
   * Without it, a rewritten selection is offered to `onInsert` instead.
   */
  onReplaceSelection?(text: string): void;
  accent?: AccentName;
  placeholder: string;
}

/**
 * A small panel over an editor that writes, rewrites or explains with a model. It stands in the corner of
 * the nearest positioned element, and the text below stays usable. Keep it mounted while it is closed: it
 * remembers what was typed.
 */
export function AiAssistPopover({
  open,
  onClose,
  onInsert,
  onReplaceSelection,
  accent = "sky",
  placeholder,
  ...subject
}: AiAssistPopoverProps) {
  // Has to come before the early return: hooks must run on every render, and this one holds the
  // instruction while the panel is closed. A request under way also carries on after closing.
  const assist = useAssist(subject, onClose);
  if (!open) return null;
  const { selection } = subject;
  const { instruction, isBusy, error, result } = assist;
  // A line break at the end of the selection does not count as a further line: "a\nb\n" gives 2,
  // not 3.
  const lines = selection === "" ? 0 : selection.replace(/\n$/, "").split("\n").length;
  const main = selection === "" ? "generate" : "edit";
  // Holds the callback itself or something falsy, so it serves both as the button's condition and
  // as the function to call. The hook hides a result whose selection text is no longer the current
  // one, so a rewrite cannot land on a different text.
  const replaces = result?.task === "edit" && selection !== "" && onReplaceSelection;

  function onKeyDown(event: KeyboardEvent): void {
    if (event.key === "Escape") {
      // Keeps the key from handlers further up, which could otherwise act on the same Escape.
      event.stopPropagation();
      onClose();
    } else if (event.key === "Enter" && (event.ctrlKey || event.metaKey)) {
      event.preventDefault();
      // Needs no check of its own: `run` ignores the call while a request is under way or the
      // instruction is blank, and turns failures into `error`.
      void assist.run(main);
    }
  }

  return (
    <section
      role="dialog"
      aria-label="AI assist"
      onKeyDown={onKeyDown}
      className="absolute top-2 right-2 z-20 flex max-h-[calc(100%-16px)] w-96 max-w-[calc(100%-16px)] flex-col gap-2 overflow-y-auto rounded-lg border border-edge bg-page p-3 shadow-lg shadow-ink/10"
    >
      <header className="flex items-center gap-2">
        <Sparkles size={16} aria-hidden className={accentPalette[accent].icon} />
        <h3 className="flex-1 font-medium">AI assist</h3>
        <span className="text-secondary text-faint">
          {lines === 0 ? "at cursor" : `${lines} line${lines === 1 ? "" : "s"} selected`}
        </span>
        <IconButton icon={X} label="Close" small onClick={onClose} />
      </header>
      <TextArea
        label="What to do"
        hideLabel
        autoFocus
        rows={3}
        placeholder={placeholder}
        value={instruction}
        onChange={(event) => assist.setInstruction(event.target.value)}
        className={accentPalette[accent].ring}
      />
      <div className="flex items-center gap-2">
        <Button
          small
          look="bare"
          className={accentPalette[accent].solid}
          busy={isBusy}
          disabled={instruction.trim() === ""}
          onClick={() => void assist.run(main)}
        >
          {main === "edit" ? "Rewrite selection" : "Generate"}
        </Button>
        <Button
          small
          disabled={isBusy}
          data-tip={lines > 0 ? "Explain the selection" : "Explain this file"}
          onClick={() => void assist.run("explain")}
        >
          Explain
        </Button>
        <span className="ml-auto text-secondary text-faint">Ctrl+↵</span>
      </div>
      {error && (
        <p role="alert" className="rounded-md bg-red-50 px-2 py-1.5 break-words text-red-800">
          {error}
        </p>
      )}
      {result && (
        <div className="flex min-h-0 flex-col gap-2 border-t border-hairline pt-2">
          <h4 className="flex justify-between gap-2 text-secondary text-faint">
            <span>{result.task === "explain" ? "Explanation" : "Proposed change"}</span>
            <span className="truncate">{result.model}</span>
          </h4>
          <div className="max-h-72 overflow-auto select-text">
            {result.task === "explain" ? (
              <ScientificMarkdown content={result.text} />
            ) : (
              <pre className="rounded-md bg-paper p-2 font-mono text-secondary break-words whitespace-pre-wrap">
                {result.text}
              </pre>
            )}
          </div>
          <div className="flex gap-2">
            {result.task !== "explain" && (
              <Button
                small
                onClick={() => {
                  // The text is handed over before `finish`, which drops the result and closes the
                  // panel.
                  (replaces || onInsert)(result.text);
                  assist.finish();
                }}
              >
                {replaces ? "Replace selection" : "Insert at cursor"}
              </Button>
            )}
            <Button small look="quiet" onClick={assist.discard}>
              Discard
            </Button>
          </div>
        </div>
      )}
    </section>
  );
}
