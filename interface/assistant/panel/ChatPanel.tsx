/*
 * Puts a conversation together: header, transcript, notices, pinned files and composer, as a side
 * panel or a tab. The outer component owns the controller and the effects that tie it to the host,
 * and these run even before the panel is first opened. The inner one holds what matters only on
 * screen, such as the rewind dialog and file drops. User input goes to the controller, changes
 * come back through the session's store, and messages reach the controller's functions by context.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { useStore } from "zustand";
import { bridge } from "../../shared/bridge/bridge";
import { classNames } from "../../shared/controls";
import { useChatModel } from "../../shared/models";
import { useUnsavedWork } from "../../shared/unsaved";
import { AttachControl } from "../attachments/AttachControl";
import { itemsOf } from "../attachments/attachItems";
import { PinnedFiles } from "../attachments/PinnedFiles";
import { useFileDrop } from "../attachments/useFileDrop";
import { ChatComposer } from "../composer/ChatComposer";
import { userTurn } from "../conversation/messages";
import { MessageActionsContext } from "../messages/actions";
import { PermissionModeToggle } from "../permissions/PermissionModeToggle";
import { RewindDialog } from "../rewind/RewindDialog";
import { ChatController } from "./ChatController";
import { ChatHeader } from "./ChatHeader";
import { ModelSwitch } from "./ModelSwitch";
import { PanelNotice } from "./PanelNotice";
import type { ChatPanelProps } from "./props";
import { PythonEnvironmentBanner } from "./PythonEnvironmentBanner";
import { Transcript } from "./Transcript";
import { useComposerFocus, useQueuedTexts } from "./useComposerFocus";
import { useHostEvents } from "./useHostEvents";
import { useSeedMessage } from "./useSeedMessage";

/** A conversation with the assistant. */
export default function ChatPanel(props: ChatPanelProps) {
  const { variant = "side", isOpen, projectId, projectDir, chatId, contextFiles } = props;
  const isSide = variant === "side";
  // The initialiser runs for the first draw only, so one controller with its session lives as long
  // as the panel is mounted. Later props do not reach it here.
  const [controller] = useState(() => new ChatController(props));
  const { session } = controller;
  // Without a dependency list this runs after every draw. As a layout effect it comes before the
  // ordinary effects below, so they find the controller with the current props.
  useLayoutEffect(() => controller.follow(props));
  useEffect(() => session.join(), [session]);
  // Later the conversation changes from inside the panel, and the tab only follows.
  const [firstChat] = useState(chatId);
  // Opens again when the project changes. A new chatId prop alone does not, because firstChat
  // keeps the value from mounting.
  useEffect(() => {
    void session.open({ projectId, projectDir }, firstChat);
  }, [session, projectId, projectDir, firstChat]);
  // The list is compared by identity, so a host should pass the same array until its files change;
  // otherwise they are prepared after every draw.
  useEffect(() => controller.prepareFiles(contextFiles), [controller, contextFiles]);
  useHostEvents(session);
  useSeedMessage(controller, props);
  useUnsavedWork(session.saver);

  // The panel costs nothing before it is first opened; then it stays, hidden while it is closed.
  const [wasOpen, setWasOpen] = useState(isOpen);
  // Setting state while drawing makes React start this draw over at once. The check on wasOpen
  // ends that after one round, and since nothing sets it back, a closed panel keeps its drafts and
  // scroll state.
  if (isOpen && !wasOpen) setWasOpen(true);
  return wasOpen ? <OpenPanel controller={controller} props={props} isSide={isSide} /> : null;
}

function OpenPanel({
  controller,
  props,
  isSide,
}: {
  controller: ChatController;
  props: ChatPanelProps;
  isSide: boolean;
}) {
  const { session } = controller;
  const { isOpen, projectId, projectDir, contextFiles } = props;
  const isBusy = useStore(session.store, (state) => state.activity !== null);
  // The id of the message to go back to; null means that no dialog is shown.
  const [rewindTo, setRewindTo] = useState<string | null>(null);
  const [isAttaching, setIsAttaching] = useState(false);
  // The context value must stay the same object between draws, or every message that reads it is
  // drawn again. A rewind from a message only stores its id here, which brings up the dialog.
  const actions = useMemo(() => controller.actions(setRewindTo), [controller]);
  const drop = useFileDrop((data) => void controller.attach(itemsOf(data), "drop"));
  const model = useChatModel();
  const modelSwitch = useRef<HTMLSelectElement>(null);
  // The second argument is true only when the panel is open and nothing runs, so it changes when
  // an answer ends as well as when the panel opens.
  useComposerFocus(controller, isOpen && !isBusy);
  useQueuedTexts(controller, isSide);

  function chooseModel(): void {
    const select = modelSwitch.current;
    // ModelSwitch draws nothing until the configuration is there, and then the ref is empty. The
    // settings are the way left to choose a model.
    if (!select) return props.onOpenSettings();
    select.focus();
    // Browsers open a select's picker only in response to a user action, so call this directly
    // from a click, not after a wait.
    select.showPicker();
  }

  const column = isSide ? "px-3.5" : "mx-auto w-full max-w-[880px] px-4";
  // Without a project folder, or with a bridge that lacks the search, the composer gets no search
  // function.
  const canSearch = projectDir !== "" && bridge().searchProjectFiles !== undefined;
  return (
    <MessageActionsContext value={actions}>
      <section
        aria-label="Quillmar assistant"
        {...drop.handlers}
        className={classNames("relative flex h-full min-w-0 flex-col bg-page", !isOpen && "hidden")}
      >
        {isSide && (
          <div
            aria-hidden
            onMouseDown={props.onStartResize}
            className="absolute inset-y-0 left-0 z-20 w-1 cursor-col-resize hover:bg-emerald-400"
          />
        )}
        <ChatHeader
          controller={controller}
          modelSwitch={<ModelSwitch ref={modelSwitch} onOpenSettings={props.onOpenSettings} />}
          canOpenInTab={isSide && props.onOpenInTab !== undefined}
          onClose={isSide ? props.onClose : undefined}
        />
        {projectId && <PythonEnvironmentBanner projectId={projectId} projectDir={projectDir} />}
        <Transcript
          controller={controller}
          projectDir={projectDir}
          isOpen={isOpen}
          isAttaching={isAttaching}
          width={classNames(column, "pt-4")}
          onChooseModel={chooseModel}
        />
        <footer className={classNames(column, "flex shrink-0 flex-col gap-2 pt-2 pb-2.5")}>
          <PanelNotice session={session} />
          <PinnedFiles files={contextFiles} onRemove={props.onRemoveContextFile} />
          <div className="flex items-center gap-1.5">
            <AttachControl projectDir={projectDir} pinned={contextFiles} onPin={controller.pin} />
            <PermissionModeToggle />
          </div>
          <ChatComposer
            ref={controller.composer}
            loading={isBusy}
            hasContextFiles={contextFiles.length > 0}
            onSendMessage={() => controller.send()}
            onStop={() => void controller.stop()}
            onPaste={(event) => {
              const items = itemsOf(event.clipboardData);
              // A paste without files is left to the browser, which inserts the text as usual.
              if (items.files.length === 0) return;
              // This has to happen before any waiting, while the event is still being handled;
              // later the browser would already have pasted.
              event.preventDefault();
              setIsAttaching(true);
              // Links in the clipboard are dropped, so a paste attaches only its files. The flag
              // is cleared even when attaching fails, so the transcript does not stay in its
              // attaching state.
              void controller.attach({ ...items, links: [] }, "paste").finally(() => setIsAttaching(false));
            }}
            modelName={model?.modelName}
            onModelClick={chooseModel}
            searchFiles={canSearch ? controller.searchFiles : undefined}
          />
        </footer>
        {drop.isOver && <DropHint />}
        {rewindTo && <Rewind controller={controller} messageId={rewindTo} onDone={() => setRewindTo(null)} />}
      </section>
    </MessageActionsContext>
  );
}

/**
 * The hint ignores the pointer, so the drag keeps meeting the elements beneath it and not the hint
 * that it called up.
 */
function DropHint() {
  return (
    <div className="pointer-events-none absolute inset-2 z-30 flex flex-col items-center justify-center gap-1 rounded-xl border-2 border-dashed border-emerald-600 bg-paper/95 p-6 text-center">
      <p className="text-[15px] font-medium">Drop to attach</p>
      <p className="text-soft">PDFs, images, code and notes are pinned to your next message</p>
    </div>
  );
}

/**
 * Connects the rewind dialog to the controller. It is mounted for one request and goes away when
 * onDone clears the id in the panel.
 */
function Rewind({
  controller,
  messageId,
  onDone,
}: {
  controller: ChatController;
  messageId: string;
  onDone(): void;
}) {
  // As it was when the user asked: the dialog is about that message, also while the list is cut.
  const [{ chatId, turn, content }] = useState(() => {
    const { messages, chatId } = controller.session.state;
    const index = messages.findIndex((message) => message.id === messageId);
    // If the message is already gone, the preview is empty rather than an error.
    return { chatId, turn: userTurn(messages, index), content: messages[index]?.content ?? "" };
  });
  return (
    <RewindDialog
      chatId={chatId}
      turn={turn}
      preview={content}
      onCancel={onDone}
      onConfirm={async (restoreFiles) => {
        const failure = await controller.rewind(messageId, restoreFiles);
        // Only null closes the dialog. A failure is returned to it as text, and it stays open so
        // the user can try again or cancel.
        if (failure === null) onDone();
        return failure;
      }}
    />
  );
}
