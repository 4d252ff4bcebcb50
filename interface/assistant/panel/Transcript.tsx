/*
 * Draws the conversation of a chat controller as a virtualized list, with the open permission
 * requests and a busy line in a foot below it. The messages come from the session's store, are
 * filtered and numbered by turn, and go to the message bubbles. `useFollowEnd` keeps the view at
 * the end as the list or the foot grows, and an effect here brings it back there when something
 * new asks for the user's eyes. An empty conversation shows a welcome instead.
 */
import { useEffect, useMemo, useRef } from "react";
import { Virtualizer, type CustomContainerComponentProps, type CustomItemComponentProps } from "virtua";
import { useStore } from "zustand";
import { Button, classNames } from "../../shared/controls";
import { AppLogo } from "../../shared/icons/AppLogo";
import { useChatModel } from "../../shared/models";
import { Spinner } from "../../shared/status";
import { loadTypesetter } from "../../shared/text";
import type { ChatSession } from "../conversation/ChatSession";
import type { ChatMessage } from "../conversation/messages";
import { MessageBubble } from "../messages/MessageBubble";
import { PermissionRequestCard } from "../permissions/PermissionRequestCard";
import type { ChatController } from "./ChatController";
import { useFollowEnd } from "./useFollowEnd";

/** Rough, until a message has been measured. */
const MESSAGE_HEIGHT = 160;

interface Shown {
  message: ChatMessage;
  /**
   * How many messages of the role "user" there are up to and including this one; 0 before the
   * first.
   */
  turn: number;
}

/** The messages that are shown, each with its user turn. */
function shownMessages(messages: readonly ChatMessage[]): Shown[] {
  let turn = 0;
  return messages.flatMap((message) => {
    // Counted before the filter, so a hidden message of the role "user" still takes a number. A
    // user's "a", a user's "[Tool Result] x" and an assistant's "b" are shown as "a" with turn 1
    // and "b" with turn 2.
    if (message.role === "user") turn += 1;
    return message.content.startsWith("[Tool Result]") ? [] : [{ message, turn }];
  });
}

/** The conversation, of which only what is in sight is drawn. */
export function Transcript({
  controller,
  projectDir,
  isOpen,
  isAttaching,
  width,
  onChooseModel,
}: {
  controller: ChatController;
  projectDir: string;
  isOpen: boolean;
  isAttaching: boolean;
  /** Classes that set the column's width. */
  width: string;
  onChooseModel(): void;
}) {
  const { session } = controller;
  const chatId = useStore(session.store, (state) => state.chatId);
  const messages = useStore(session.store, (state) => state.messages);
  const isBusy = useStore(session.store, (state) => state.activity !== null);
  const approvals = useStore(session.store, (state) => state.approvals);
  // Keeps the same array while the messages are the same, so a redraw for another reason hands the
  // list unchanged data.
  const shown = useMemo(() => shownMessages(messages), [messages]);
  const scroller = useRef<HTMLDivElement>(null);
  const foot = useRef<HTMLDivElement>(null);
  // Both elements must be drawn from the first render on, because the hook looks them up in an
  // effect that does not run at each render. That is why the scroller and the foot stand outside
  // all conditions below.
  const end = useFollowEnd(scroller, foot);

  // Without it, the first formulas would show as their source, and then change all at once.
  useEffect(() => void loadTypesetter().catch(() => undefined), []);

  // The turn of the last shown message, so it rises when the user sends one and stays while the
  // answer grows.
  const questions = shown.at(-1)?.turn ?? 0;
  // A place always contains slashes, so the empty string matches none and the first run goes to
  // the end.
  const goneTo = useRef("");
  // Runs after each render, and the comparison decides whether to move. From "true/c1/2/0" to
  // "true/c1/3/0" a question was added, so the view goes to the end even if the user had scrolled
  // up. A longer answer leaves the place as it is, and then only `stay` may move the view.
  useEffect(() => {
    const place = [isOpen, chatId, questions, approvals.length].join("/");
    if (goneTo.current !== place) end.goToEnd();
    goneTo.current = place;
  });

  // The key makes a new list for each conversation, so heights measured in one are not used for
  // another. The last message stays mounted even out of sight. The browser's own scroll anchoring
  // is off, as it would move the view besides the list and `useFollowEnd`.
  return (
    <div ref={scroller} className="min-h-0 flex-1 overflow-y-auto [overflow-anchor:none]">
      <div className={classNames(width, shown.length === 0 && "h-full")}>
        {shown.length === 0 && <Welcome onChooseModel={onChooseModel} />}
        <Virtualizer
          key={chatId}
          scrollRef={scroller}
          data={shown}
          itemSize={MESSAGE_HEIGHT}
          keepMounted={shown.length > 0 ? [shown.length - 1] : []}
          as={MessageList}
          item={MessagePlace}
          onResize={end.stay}
        >
          {({ message, turn }, index) => (
            <MessageBubble
              key={message.id}
              message={message}
              turn={turn}
              isLast={index === shown.length - 1}
              isBusy={isBusy}
              projectDir={projectDir}
            />
          )}
        </Virtualizer>
        <div ref={foot} className="flex flex-col gap-3 pb-4">
          {approvals.map((request) => (
            <PermissionRequestCard key={request.requestId} request={request} onRespond={controller.respond} />
          ))}
          {(isBusy || isAttaching) && <BusyLine session={session} isAttaching={isAttaching} />}
        </div>
      </div>
    </div>
  );
}

/**
 * The list's own elements set styles that all text in them inherits, at each scroll and for each message that
 * is measured: the browser would go through all of a long answer each time.
 */
function MessageList({ style, ...props }: CustomContainerComponentProps) {
  // Comes after the spread, so it overrides the value that the library passes in.
  return <div {...props} style={{ ...style, pointerEvents: undefined }} />;
}

/**
 * Opacity is not inherited, unlike visibility, so hiding a message this way leaves the styles of
 * its text alone. The element keeps its layout and can be measured, for which the ref has to reach
 * it.
 */
function MessagePlace({ style: { visibility, ...style }, children, ref }: CustomItemComponentProps) {
  return (
    <div ref={ref} style={{ ...style, opacity: visibility === "hidden" ? 0 : undefined }}>
      {children}
    </div>
  );
}

function Welcome({ onChooseModel }: { onChooseModel(): void }) {
  const needsModel = useChatModel() === null;
  return (
    <div className="flex h-full flex-col items-center justify-center gap-1.5 p-6 text-center">
      <AppLogo size={44} variant="tile" />
      <h2 className="mt-2 text-[15px] font-medium">Research Assistant</h2>
      <p className="max-w-64 text-pretty text-soft">Ask anything about your research, papers, or concepts.</p>
      {needsModel && (
        <div className="mt-4 flex max-w-72 flex-col items-center gap-3 border-t border-hairline pt-4">
          <p className="text-pretty text-soft">
            First choose a model: add your own key, or run one on this computer.
          </p>
          <Button look="solid" onClick={onChooseModel}>
            Choose a model
          </Button>
        </div>
      )}
    </div>
  );
}

function BusyLine({ session, isAttaching }: { session: ChatSession; isAttaching: boolean }) {
  const progress = useStore(session.store, (state) => state.progress);
  const isAsking = useStore(session.store, (state) => state.approvals.length > 0);
  // Attaching wins over asking, and both win over the progress text. With neither, the progress is
  // shown, or "Thinking…" while it is empty.
  const words = isAttaching ? "Processing image…" : isAsking ? "Waiting for you…" : null;
  return (
    <p role="status" className="flex items-center gap-2 text-soft">
      <Spinner size={14} />
      {words || !progress ? (
        (words ?? "Thinking…")
      ) : (
        <span className="truncate font-mono text-secondary">{progress}</span>
      )}
    </p>
  );
}
