/*
 * Asks whether to rewind a conversation, and whether its changed files go back too. On opening,
 * and when the chat or turn changes, it fetches a preview of those files; the answer decides the
 * buttons, the label of the main one and the text of `ChangedFiles`. The rewind itself is left to
 * `onConfirm`, whose returned text is shown as the error.
 */
import { History, TriangleAlert } from "lucide-react";
import { useEffect, useState } from "react";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { Button } from "../../shared/controls";
import { Dialog } from "../../shared/dialogs";
import { Spinner } from "../../shared/status";

interface Preview {
  /** Null when it is not known which files changed. */
  files: { status: string; path: string }[] | null;
  /**
   * Read only when the list of files is empty, to tell "nothing changed" from "files can't be
   * restored".
   */
  isAvailable: boolean;
  error: string;
}

/**
 * Turns each failure into a preview instead of throwing, so the dialog leaves its waiting state
 * and the chat alone can still be rewound.
 */
async function askPreview(chatId: string, turn: number): Promise<Preview> {
  try {
    const answer = await bridge().rewindPreview?.(chatId, turn);
    // The host does not offer the preview or gave no answer: an empty list that is not available,
    // which is shown as a rewind of the chat only.
    if (!answer) return { files: [], isAvailable: false, error: "" };
    // A missing list becomes an empty one here, so null is left for the case where the call itself
    // failed.
    return { files: answer.files ?? [], isAvailable: answer.available, error: answer.error ?? "" };
  } catch (error) {
    return { files: null, isAvailable: false, error: messageOf(error) };
  }
}

/** Asks before a conversation goes back to where a message had not been sent. */
export function RewindDialog({
  chatId,
  turn,
  preview,
  onCancel,
  onConfirm,
}: {
  chatId: string;
  turn: number;
  /** The message that goes back into the composer. */
  preview: string;
  onCancel(): void;
  /** Answers why it failed, or null when the conversation was rewound. */
  onConfirm(restoreFiles: boolean): Promise<string | null>;
}) {
  // Null while the preview is on its way; the main button is disabled until then, but Cancel
  // works.
  const [known, setKnown] = useState<Preview | null>(null);
  const [isWorking, setIsWorking] = useState(false);
  const [error, setError] = useState<string | null>(null);
  useEffect(() => {
    // An answer for an earlier chat or turn that arrives late must not replace the present one.
    let isCurrent = true;
    void askPreview(chatId, turn).then((answer) => isCurrent && setKnown(answer));
    return () => {
      isCurrent = false;
    };
  }, [chatId, turn]);

  // False while waiting, after a failed check and for an empty list. With two files, "Chat only"
  // appears and the main button passes true; with none, there is just "Rewind chat", which passes
  // false.
  const hasFiles = (known?.files?.length ?? 0) > 0;
  async function confirm(restoreFiles: boolean): Promise<void> {
    setIsWorking(true);
    setError(null);
    const failure = await onConfirm(restoreFiles);
    // Stays in the working state after a success, so the buttons can't start a second rewind while
    // the dialog is still up.
    if (failure === null) return;
    setError(failure);
    setIsWorking(false);
  }
  // A failed rewind is shown before a failed preview; as a new try clears the former, the latter
  // shows again meanwhile.
  const problem = error ?? known?.error;
  // Closing is ignored during the work, like the disabled Cancel, since the rewind would go on
  // without its dialog.
  return (
    <Dialog
      title="Rewind to here?"
      width="w-[480px]"
      onClose={() => !isWorking && onCancel()}
      actions={
        <>
          <Button disabled={isWorking} onClick={onCancel}>
            Cancel
          </Button>
          {hasFiles && (
            <Button disabled={isWorking} onClick={() => void confirm(false)}>
              Chat only
            </Button>
          )}
          <Button
            look="solid"
            icon={History}
            busy={isWorking}
            disabled={known === null}
            onClick={() => void confirm(hasFiles)}
          >
            {hasFiles ? "Rewind chat and files" : "Rewind chat"}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-3 leading-5">
        <p>The conversation goes back to before</p>
        <blockquote className="line-clamp-3 rounded-md bg-desk px-3 py-2 break-words whitespace-pre-wrap text-soft">
          {preview}
        </blockquote>
        <p>and that message is put back in the prompt box so you can edit it.</p>
        <ChangedFiles known={known} />
        {problem && (
          <p role="alert" className="text-red-700">
            {problem}
          </p>
        )}
      </div>
    </Dialog>
  );
}

/**
 * The order of the cases matters: no preview yet, then a list that is unknown, then an empty one,
 * and only then the files themselves.
 */
function ChangedFiles({ known }: { known: Preview | null }) {
  if (!known) {
    return (
      <p role="status" className="flex items-center gap-2 text-soft">
        <Spinner size={14} /> Checking which files changed…
      </p>
    );
  }
  const { files, isAvailable } = known;
  if (!files) {
    return <p>It could not be checked which files changed, so only the chat will rewind.</p>;
  }
  if (files.length === 0) {
    return (
      <p className="text-soft">
        {isAvailable
          ? "No files were changed since this message."
          : "File restore needs git on your PATH, so only the chat will rewind."}
      </p>
    );
  }
  return (
    <>
      <p>
        {files.length} {files.length === 1 ? "file" : "files"} will be restored
      </p>
      <ul className="max-h-40 overflow-y-auto rounded-md border border-hairline bg-page px-3 py-2 font-mono text-secondary">
        {files.map(({ status, path }) => (
          <li key={path} className="truncate" title={path}>
            <span className="mr-2 text-faint">{status}</span>
            {path}
          </li>
        ))}
      </ul>
      <p className="flex gap-2 text-secondary text-soft">
        <TriangleAlert size={14} aria-hidden className="mt-0.5 shrink-0 text-amber-700" />
        Files made after this point are kept, not deleted. Your own git repository is not touched.
      </p>
    </>
  );
}
