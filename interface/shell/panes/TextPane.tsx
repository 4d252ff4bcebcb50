/*
 * Shows a file's text in a plain field and passes edits on to a TextDocument, which does the
 * reading and the delayed saving. A keystroke updates the field at once and marks the document
 * changed; the saver later reports its state back for the corner label. Changes on the disk lead
 * to a new reading, which is shown unless unsaved edits are newer.
 */
import { FileQuestion } from "lucide-react";
import { useEffect, useState } from "react";
import { baseName } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { Button } from "../../shared/controls";
import { notice } from "../../shared/notices";
import { EmptyState, PaneLoading } from "../../shared/status";
import { useUnsavedWork, type SaveState } from "../../shared/unsaved";
import { TextDocument } from "./TextDocument";

const STATES: Record<SaveState, string> = { idle: "", saving: "Saving…", saved: "Saved", error: "Not saved" };

/** A file's plain text, for kinds whose own pane is not there. */
export function TextPane({ filePath, editable }: { filePath: string; editable: boolean }) {
  /** Undefined while it is read, null when there is none. */
  const [text, setText] = useState<string | null>();
  const [state, setState] = useState<SaveState>("idle");
  // The initialiser keeps one document, with its saver, for the life of the pane. A new filePath
  // would not replace it, so another file needs a freshly mounted pane.
  const [document] = useState(
    () =>
      new TextDocument(filePath, (next, error) => {
        setState(next);
        if (error) notice(`"${baseName(filePath)}" could not be saved. ${error}`);
      }),
  );
  useUnsavedWork(document.saver);

  useEffect(() => {
    async function read(): Promise<void> {
      const found = await document.read();
      // Undefined means the user's edits are newer; setting it would swap the field for the
      // loading view.
      if (found !== undefined) setText(found);
    }
    void read();
    // The returned remover serves as the effect's cleanup, so an unmounted pane stops listening.
    return bridge().onFsChanged?.(() => void read());
  }, [document]);

  if (text === undefined) return <PaneLoading label="Loading text" variant="lines" />;
  if (text === null) {
    return (
      <EmptyState
        icon={FileQuestion}
        title="There is no text to show"
        actions={<Button onClick={() => void bridge().openFile?.(filePath)}>Open in its own program</Button>}
      >
        The file is missing, or it holds something other than text.
      </EmptyState>
    );
  }
  return (
    <div className="relative flex h-full flex-col bg-page">
      <textarea
        aria-label={baseName(filePath)}
        readOnly={!editable}
        spellCheck={false}
        value={text}
        onChange={(event) => {
          setText(event.target.value);
          document.change(event.target.value);
        }}
        className="min-h-0 flex-1 resize-none p-4 font-mono text-control leading-5 outline-none"
      />
      <span role="status" className="absolute right-4 bottom-2 text-secondary text-faint">
        {STATES[state]}
      </span>
    </div>
  );
}
