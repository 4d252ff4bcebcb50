/*
 * Shows a text file as rendered Markdown and lets the user switch to an editor and back. useNote
 * owns the state: file is what was last read, draft is the typed text or null, and this component
 * only renders them and passes clicks, typing and Ctrl+S on. A problem gets its own empty state
 * with a retry, while a file of kind "other" shows its message in place of the text. The
 * scratchpad differs in its heading, its icon and how often it is read.
 */
import { Check, CircleAlert, Copy, Eye, FileQuestion, FileText, NotebookPen, Pencil } from "lucide-react";
import { lazy, Suspense, useEffect, type KeyboardEvent } from "react";
import { folderOf } from "../../../../bridge/rules/paths";
import { tabAccentClasses } from "../../../shared/accents/accents";
import { bridge } from "../../../shared/bridge/bridge";
import { copyText, pasteKeyLabel } from "../../../shared/clipboard/clipboard";
import { Button } from "../../../shared/controls";
import { notice, useAsyncAction } from "../../../shared/notices";
import { EmptyState, PaneLoading } from "../../../shared/status";
import { ScientificMarkdown } from "../../../shared/text";
import { PaneHeader } from "../PaneHeader";
import { previewOf } from "./noteFile";
import { useNote } from "./useNote";

/**
 * Shared by lazy and by the early call in the effect. Importing the same module twice gives one
 * module, so the early call warms up what lazy asks for later, and the Suspense fallback is then
 * seldom seen.
 */
const loadEditor = () => import("./MarkdownEditorPane");
const MarkdownEditorPane = lazy(loadEditor);

export interface NoteViewerProps {
  title: string;
  filePath?: string;
  type: "note" | "scratchpad" | "markdown";
}

/** How often files that the assistant keeps writing are read again; other notes follow the disk's changes. */
function pollingTime(title: string, isScratchpad: boolean): number | null {
  // Tested before the scratchpad, so this title gets 5000 ms whatever the tab's type is.
  if (title === "task_plan.md") return 5000;
  // With null, useNote sets no timer and reads again only when onFileChanged reports something.
  return isScratchpad ? 500 : null;
}

/** A Markdown or plain text file, shown and edited in turn. */
export default function NoteViewer({ title, filePath, type }: NoteViewerProps) {
  // Either the type or the title is enough: a "markdown" tab titled scratchpad.md is also read
  // twice a second. The accent below still follows the type alone.
  const isScratchpad = type === "scratchpad" || title === "scratchpad.md";
  const note = useNote(filePath, title, pollingTime(title, isScratchpad));
  const { file, draft } = note;
  // An emptied editor has the draft "", which is still an edit, so the test is against null and
  // not for a falsy value.
  const isEditing = draft !== null;
  // For the same reason this uses ??: with || an emptied draft would fall back to the file's old
  // text. A problem, an "other" file and a file not yet read give "", which disables the copy
  // button.
  const text = draft ?? (file?.kind === "text" ? file.text : "");
  // It is there when the user begins to type, right after choosing "Edit".
  useEffect(() => void loadEditor().catch(() => undefined), []);
  // Copies the source text, not the preview, so the fence that previewOf puts around data files is
  // not included.
  const copy = useAsyncAction(() => copyText(text));

  function onKeyDown(event: KeyboardEvent): void {
    // With Shift or Caps Lock the key arrives as "S", hence the lower case. While nothing is
    // edited the key press is left alone, and the browser does with it what it normally does.
    if (event.key.toLowerCase() !== "s" || !(event.ctrlKey || event.metaKey) || !isEditing) return;
    event.preventDefault();
    // Saving here keeps the editor open, whereas the "Preview" button calls finish, which saves
    // and then drops the draft. A failed write shows a notice and resolves to false, so the
    // promise can be ignored.
    void note.save();
  }

  // The key handler sits on the outermost element because key presses bubble up to it from the
  // editor as well as from the toolbar.
  return (
    <section aria-label={title} className="flex h-full min-h-0 flex-col bg-page" onKeyDown={onKeyDown}>
      <PaneHeader
        icon={isScratchpad ? NotebookPen : FileText}
        accent={tabAccentClasses(type).icon}
        title={isScratchpad ? "Scientific Scratchpad" : title}
      >
        {isScratchpad && (
          <span className="flex items-center gap-1.5 px-2 text-secondary text-soft">
            <span className="size-1.5 animate-pulse rounded-full bg-emerald-600" />
            Live Syncing
          </span>
        )}
        {filePath && (
          <Button
            look="quiet"
            small
            icon={{ idle: Copy, busy: Copy, done: Check, failed: CircleAlert }[copy.state]}
            busy={copy.state === "busy"}
            disabled={text === ""}
            data-tip={
              copy.state === "failed"
                ? `Could not copy${copy.error && `: ${copy.error}`}`
                : `Copy the whole file${isEditing ? ", unsaved edits included" : ""}. Then ${pasteKeyLabel} in Claude, ChatGPT or the chat`
            }
            onClick={copy.run}
          >
            {copy.state === "done" ? "Copied" : copy.state === "failed" ? "Failed" : "Copy"}
          </Button>
        )}
        {filePath && (isEditing || file?.kind === "text") && (
          <Button
            look="quiet"
            small
            icon={isEditing ? Eye : Pencil}
            busy={note.isSaving}
            data-tip={isEditing ? "Save and Preview" : "Edit Markdown"}
            onClick={isEditing ? note.finish : note.edit}
          >
            {isEditing ? "Preview" : "Edit"}
          </Button>
        )}
      </PaneHeader>
      {file?.kind === "problem" && !isEditing ? (
        <EmptyState
          tone="problem"
          icon={FileQuestion}
          title={file.title}
          actions={<Button onClick={() => void note.read()}>Try again</Button>}
        >
          {file.reason}
        </EmptyState>
      ) : (
        <div role="document" tabIndex={-1} className="min-h-0 flex-1 overflow-y-auto outline-none">
          <article className="mx-auto flex min-h-full w-full max-w-[46rem] flex-col px-8 pt-10">
            {isScratchpad ? <ScratchpadTitle /> : <NoteTitle>{title}</NoteTitle>}
            {isEditing ? (
              <Suspense fallback={<PaneLoading label="Loading editor" variant="lines" />}>
                <MarkdownEditorPane value={draft} onChange={note.type} />
              </Suspense>
            ) : (
              <div className="pb-24">
                {!filePath && <p className="text-reading text-faint">Start writing...</p>}
                {file?.kind === "other" && <NoteText content={file.message} />}
                {filePath && file?.kind === "text" && (
                  <NoteText content={previewOf(filePath, file.text)} folder={folderOf(filePath)} />
                )}
                {file?.kind === "text" && file.text.trim() === "" && (
                  <p className="text-reading text-faint">This note is empty. Choose “Edit” to write in it.</p>
                )}
              </div>
            )}
          </article>
        </div>
      )}
    </section>
  );
}

function NoteTitle({ children }: { children: string }) {
  return <h1 className="mb-6 text-[28px] leading-9 font-semibold tracking-tight break-words">{children}</h1>;
}

function ScratchpadTitle() {
  return (
    <header className="mb-8">
      <p className="text-secondary font-medium text-faint">Laboratory Session</p>
      <h1 className="text-[28px] leading-9 font-semibold tracking-tight">
        Deep Knowledge
        <br />
        Synthesis
      </h1>
    </header>
  );
}

/**
 * The folder is given only with a file's own text; the message of an "other" file belongs to no
 * folder.
 */
function NoteText(text: { content: string; folder?: string }) {
  return <ScientificMarkdown {...text} onOpenUrl={openOutside} className="text-reading" />;
}

async function openOutside(url: string): Promise<void> {
  // Where the bridge has no openExternal the answer is undefined and nothing is said.
  const answer = await bridge().openExternal?.(url);
  if (answer && !answer.success) notice(answer.error);
}
