/*
 * Collects a message from typed text, long pastes kept as chips, and file mentions. Text and
 * pastes live in local state, and the panel reads, sets or clears them through the
 * `ComposerHandle`; sending only signals `onSendMessage`, without the text. Keys go to the open
 * mention list first and count as sending only if it declines them. The textarea's own letters are
 * transparent: a mirror behind it paints the same text through `MentionText`, so the two must wrap
 * and scroll alike.
 */
import { ArrowUp, Square } from "lucide-react";
import {
  useId,
  useImperativeHandle,
  useRef,
  useState,
  type ClipboardEvent,
  type KeyboardEvent,
  type Ref,
} from "react";
import { flushSync } from "react-dom";
import { AppLogo } from "../../shared/icons/AppLogo";
import { classNames } from "../../shared/controls";
import { insertMention } from "./mentions";
import { MentionList } from "./MentionList";
import { MentionText } from "./MentionText";
import { composeMessageText, isLongPaste } from "./messageText";
import { PastedTextChip } from "./PastedTextChip";
import { useMentions, type FileSearch, type FoundFile } from "./useMentions";

/** What the panel does with the composer. */
export interface ComposerHandle {
  setInput(text: string): void;
  /** The message as it would be sent; empty when there is none. */
  getInput(): string;
  clearInput(): void;
  focus(): void;
  /** Adds a text as a chip, whatever its length. */
  addPaste(text: string): void;
}

export interface ChatComposerProps {
  ref: Ref<ComposerHandle>;
  loading: boolean;
  /**
   * Pinned files alone are enough to enable the send button.
   */
  hasContextFiles: boolean;
  onSendMessage(): void;
  onStop(): void;
  /** Sees every paste first, and takes files out of it. */
  onPaste(event: ClipboardEvent): void;
  modelName: string | undefined;
  onModelClick(): void;
  searchFiles?: FileSearch;
}

/**
 * In milliseconds.
 */
const FOCUS_DELAY = 50;
/**
 * Shared by the textarea and its mirror. A difference in font, padding or wrapping would move the
 * caret away from the visible letters.
 */
const TEXT_LOOK = "w-full px-3 py-2 text-[14px] leading-5 break-words whitespace-pre-wrap";

interface Paste {
  id: string;
  text: string;
}

/** Where the user writes to the assistant. What is typed is known only here until it is sent. */
export function ChatComposer({
  ref,
  loading,
  hasContextFiles,
  onSendMessage,
  onStop,
  onPaste,
  modelName,
  onModelClick,
  searchFiles,
}: ChatComposerProps) {
  const listId = useId();
  const field = useRef<HTMLTextAreaElement>(null);
  const mirror = useRef<HTMLDivElement>(null);
  const [input, setInput] = useState("");
  const [pastes, setPastes] = useState<Paste[]>([]);
  const mentions = useMentions(searchFiles);
  const focus = (): void => field.current?.focus();
  // A dialog that hands over a text keeps the focus until it has closed.
  const focusSoon = (): unknown => setTimeout(focus, FOCUS_DELAY);

  // There is no dependency list, so the handle is rebuilt on each render and `getInput` sees the
  // current text and pastes.
  useImperativeHandle(ref, () => ({
    setInput(text) {
      // This is the state setter, not a recursive call, since a method's shorthand name is not in
      // scope in its body. Chips already added stay.
      setInput(text);
      focusSoon();
    },
    getInput: () =>
      composeMessageText(
        input,
        pastes.map((paste) => paste.text),
      ),
    clearInput() {
      setInput("");
      setPastes([]);
      mentions.close();
    },
    focus,
    addPaste(text) {
      setPastes((all) => [...all, pasteOf(text, all.length)]);
      focusSoon();
    },
  }));

  function pick(file: FoundFile): void {
    const area = field.current;
    // `typed` holds the mention being written; without it there is no range to replace.
    if (!area || !mentions.typed) return;
    const next = insertMention(input, mentions.typed.start, area.selectionEnd, file.path);
    // At once: the next letter may be on its way.
    flushSync(() => setInput(next.text));
    // The caret can only be placed once the textarea holds the new text, which is why the update
    // above is flushed first.
    area.setSelectionRange(next.caret, next.caret);
    mentions.close();
  }

  /** Answers whether the list of files took the key. */
  function steerMentions(event: KeyboardEvent): boolean {
    const { typed, files, active, setActive } = mentions;
    if (!typed) return false;
    if (event.key === "Escape") {
      // Closes just the list; handlers further up do not see this Escape.
      event.stopPropagation();
      mentions.close();
      return true;
    }
    // The list may have shrunk since `active` was set: with `active` 4 and 2 files this takes
    // index 1. An empty list gives index -1 and so no file, and the key keeps its usual meaning.
    const file = files[Math.min(active, files.length - 1)];
    if (!file) return false;
    // Both arrows wrap around. With 3 files, down from 2 gives 0, and up from 0 gives (0 + 3 - 1)
    // % 3 = 2.
    if (event.key === "ArrowDown") setActive((active + 1) % files.length);
    else if (event.key === "ArrowUp") setActive((active + files.length - 1) % files.length);
    else if (event.key === "Tab" || (event.key === "Enter" && !event.shiftKey)) pick(file);
    else return false;
    return true;
  }

  function onKeyDown(event: KeyboardEvent): void {
    // Enter may end a word of an input method.
    if (event.nativeEvent.isComposing) return;
    // The list must come first, or Enter would send the message instead of picking the marked
    // file.
    if (steerMentions(event)) {
      event.preventDefault();
    } else if (event.key === "Enter" && !event.shiftKey) {
      event.preventDefault();
      onSendMessage();
    }
  }

  function takePaste(event: ClipboardEvent): void {
    onPaste(event);
    const text = event.clipboardData.getData("text/plain");
    // Stops if `onPaste` has claimed the event. A short text is left to the browser, which inserts
    // it at the caret and keeps undo working.
    if (event.defaultPrevented || !isLongPaste(text)) return;
    event.preventDefault();
    setPastes((all) => [...all, pasteOf(text, all.length)]);
  }

  // Blank text still counts as something to send when there is a chip or a pinned file.
  const isEmpty = input.trim() === "" && pastes.length === 0 && !hasContextFiles;
  // The ARIA attributes may point to the list only while it has entries to show.
  const isListOpen = mentions.typed !== null && mentions.files.length > 0;
  return (
    <div className="relative">
      <MentionList id={listId} mentions={mentions} onPick={pick} />
      <div className="rounded-xl border border-edge bg-page focus-within:border-emerald-600 focus-within:ring-2 focus-within:ring-emerald-600/20">
        {pastes.length > 0 && (
          <div className="flex gap-2 overflow-x-auto px-3 pt-3">
            {pastes.map((paste) => (
              <PastedTextChip
                key={paste.id}
                text={paste.text}
                surface="muted"
                onRemove={() => setPastes((all) => all.filter(({ id }) => id !== paste.id))}
              />
            ))}
          </div>
        )}
        <div className="flex items-end gap-1 pr-1.5">
          <div className="relative min-w-0 flex-1">
            <div
              ref={mirror}
              dir="auto"
              aria-hidden
              className={classNames(TEXT_LOOK, "pointer-events-none absolute inset-0 overflow-hidden")}
            >
              <MentionText text={input} />
              {"\u200b"}
            </div>
            <textarea
              ref={field}
              dir="auto"
              rows={1}
              value={input}
              aria-label="Message"
              aria-autocomplete={searchFiles && "list"}
              aria-controls={isListOpen ? listId : undefined}
              aria-activedescendant={isListOpen ? `${listId}-${mentions.active}` : undefined}
              placeholder={`Ask anything about your research…${searchFiles ? " (@ to point to a file)" : ""}`}
              onChange={(event) => {
                setInput(event.target.value);
                // Typing can begin, change or end a mention, so the field is examined again after
                // each change.
                mentions.follow(event.target);
              }}
              onSelect={(event) => mentions.follow(event.currentTarget)}
              onBlur={mentions.close}
              onScroll={(event) => {
                // The mirror hides its overflow and does not scroll by itself; once the text
                // outgrows 150px it has to be moved along with the textarea.
                if (mirror.current) mirror.current.scrollTop = event.currentTarget.scrollTop;
              }}
              onKeyDown={onKeyDown}
              onPaste={takePaste}
              className={classNames(
                TEXT_LOOK,
                "relative block field-sizing-content max-h-[150px] resize-none overflow-y-auto bg-transparent text-transparent caret-ink outline-none [scrollbar-width:none] placeholder:whitespace-nowrap placeholder:text-faint placeholder:[mask-image:linear-gradient(to_right,black_88%,transparent)]",
              )}
            />
          </div>
          <SendButton loading={loading} disabled={isEmpty} onSend={onSendMessage} onStop={onStop} />
        </div>
      </div>
      <div className="flex items-center justify-between gap-3 px-1 pt-1.5 text-[11px] text-faint">
        <span className="whitespace-nowrap">
          <Key>Shift</Key> + <Key>Enter</Key> for a new line
        </span>
        <button
          type="button"
          title="Switch AI model"
          onClick={onModelClick}
          className="flex min-w-0 items-center gap-1 rounded px-1 hover:text-ink"
        >
          <AppLogo size={11} />
          <span className="truncate">{modelName || "Select model"}</span>
        </button>
      </div>
    </div>
  );
}

function pasteOf(text: string, index: number): Paste {
  // The id serves as React key and for removal. The index tells apart pastes of the same
  // millisecond: the first ends in -0, the next in -1.
  return { id: `${Date.now()}-${index}`, text };
}

function Key({ children }: { children: string }) {
  return <kbd className="rounded border border-hairline bg-paper px-1 font-sans text-[10px]">{children}</kbd>;
}

/**
 * One button for two actions. While loading it stops the answer and ignores `disabled`, so an
 * empty field cannot block stopping.
 */
function SendButton({
  loading,
  disabled,
  onSend,
  onStop,
}: {
  loading: boolean;
  disabled: boolean;
  onSend(): void;
  onStop(): void;
}) {
  const Icon = loading ? Square : ArrowUp;
  const label = loading ? "Stop generating" : "Send";
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      disabled={!loading && disabled}
      onClick={loading ? onStop : onSend}
      className={classNames(
        "mb-1.5 grid size-7 shrink-0 place-items-center rounded-full text-white disabled:opacity-35 pointer-coarse:size-10",
        loading ? "bg-red-700 hover:bg-red-800" : "bg-emerald-700 hover:bg-emerald-800",
      )}
    >
      <Icon size={loading ? 12 : 16} strokeWidth={2} fill={loading ? "currentColor" : "none"} aria-hidden />
    </button>
  );
}
