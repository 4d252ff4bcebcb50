/*
 * Draws one conversation entry by its role: a question of the user, a plain system note, or an
 * answer of the assistant, followed by the blocks that the message carries. The panel's functions
 * come through MessageActionsContext instead of props, so they play no part in deciding whether a
 * bubble is drawn again. An answer has three forms: a refusal with a way to the model settings,
 * nothing at all, or Markdown with its derivation map. The user's questions and system notes share
 * one body.
 */
import { Check, CircleAlert, Copy, History } from "lucide-react";
import { memo, use } from "react";
import { useCopy } from "../../shared/clipboard/useCopy";
import { Button, IconButton } from "../../shared/controls";
import { ScientificMarkdown } from "../../shared/text";
import { WAITING, type ChatMessage } from "../conversation/messages";
import { DerivationMapCard } from "../derivation/DerivationMapCard";
import { MessageActionsContext } from "./actions";
import { MessageBlocks } from "./MessageBlocks";
import { UserMessageBody } from "./UserMessageBody";

export interface MessageBubbleProps {
  message: ChatMessage;
  /** The number of user messages up to and including this one. */
  turn: number;
  /**
   * Keeps the execution result unfolded and a blank answer in place; together with isBusy it marks
   * the answer as pending.
   */
  isLast: boolean;
  /** The panel answers, runs or writes something. */
  isBusy: boolean;
  projectDir: string;
}

/** One entry of a conversation. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  // The memo around this compares props shallowly. A message must therefore be replaced by a new
  // object to be drawn again; a change made inside the old object would not show.
  const { message, turn, isLast, isBusy, projectDir } = props;
  const isUser = message.role === "user";
  return (
    <article
      aria-label={isUser ? "You" : message.role === "assistant" ? "Assistant" : "Note"}
      className="group/message relative flex flex-col gap-2.5 pb-5"
    >
      {isUser ? (
        <Question message={message} canRewind={!isBusy} />
      ) : message.role === "system" ? (
        <div className="text-soft">
          <Body message={message} />
        </div>
      ) : (
        <Answer {...{ message, turn, isLast, projectDir }} isPending={isBusy && isLast} />
      )}
      <MessageBlocks message={message} isLast={isLast} projectDir={projectDir} />
    </article>
  );
});

function Body({ message }: { message: ChatMessage }) {
  const actions = use(MessageActionsContext);
  return (
    <UserMessageBody
      content={message.content}
      images={message.images}
      onOpenUrl={(url) => actions?.openUrl(url)}
    />
  );
}

/**
 * The rewind button is left out while the panel is busy, so a conversation cannot be cut from here
 * under a running answer.
 */
function Question({ message, canRewind }: { message: ChatMessage; canRewind: boolean }) {
  const actions = use(MessageActionsContext);
  return (
    <div className="flex max-w-[85%] items-start gap-1 self-end">
      {canRewind && (
        <IconButton
          small
          icon={History}
          label="Rewind to here — restores the chat, and any files the assistant changed, to before this message"
          onClick={() => actions?.rewind(message.id)}
          className="mt-1 opacity-0 group-hover/message:opacity-100 focus-visible:opacity-100 pointer-coarse:opacity-100"
        />
      )}
      <div className="min-w-0 rounded-2xl rounded-tr-md bg-desk px-3.5 py-2 text-[14px]">
        <Body message={message} />
      </div>
    </div>
  );
}

function Answer({
  message,
  turn,
  isLast,
  isPending,
  projectDir,
}: Omit<MessageBubbleProps, "isBusy"> & { isPending: boolean }) {
  const actions = use(MessageActionsContext);
  const { content, rawContent, refusal, derivationGraph } = message;
  // A refusal takes the place of the Markdown and the derivation map. The copy button still copies
  // the message's content, not the refusal text shown in the box.
  if (refusal) {
    return (
      <>
        <CopyAnswer text={content} />
        <section className="flex gap-2.5 rounded-lg border border-edge bg-page p-3">
          <CircleAlert size={16} aria-hidden className="mt-0.5 shrink-0 text-amber-700" />
          <div className="flex flex-col items-start gap-2.5">
            <p className="leading-5">{refusal.text}</p>
            <Button small onClick={() => actions?.openSettings()}>
              Open model settings
            </Button>
          </div>
        </section>
      </>
    );
  }
  // Content of only spaces or line breaks counts as blank too.
  const isBlank = content.trim() === "";
  // It held only blocks that are shown below, or not at all.
  if (isBlank && rawContent && !isLast) return null;
  // What gets here blank is the last message or one without raw content. Neither blank content nor
  // the WAITING text gets a copy button or Markdown, but the derivation graph is handed on in both
  // cases.
  return (
    <>
      {content !== WAITING && !isBlank && (
        <>
          <CopyAnswer text={content} />
          <ScientificMarkdown
            content={content}
            onOpenUrl={actions?.openUrl}
            folder={projectDir}
            equationTurn={turn}
            equationProvenance={message.equationProvenance}
            equationsPending={isPending}
            className="text-[14px] select-text"
          />
        </>
      )}
      <DerivationMapCard graph={derivationGraph} />
    </>
  );
}

/**
 * The button is placed absolutely against the bubble's article, which is the nearest positioned
 * ancestor. It shows on hover, on keyboard focus, and permanently on touch screens, where nothing
 * can hover.
 */
function CopyAnswer({ text }: { text: string }) {
  const { isCopied, copy } = useCopy(text);
  return (
    <IconButton
      small
      icon={isCopied ? Check : Copy}
      label={isCopied ? "Copied markdown!" : "Copy message as markdown"}
      onClick={copy}
      className="absolute -top-1 right-0 z-10 border border-hairline bg-page opacity-0 group-hover/message:opacity-100 focus-visible:opacity-100 pointer-coarse:opacity-100"
    />
  );
}
