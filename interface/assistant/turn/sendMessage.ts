import type { TurnAnswer } from "../../../bridge/assistant";
import type { PaperResult } from "../../../bridge/papers";
import { AnswerCleaner } from "../../../bridge/rules/hiddenText";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import type { ContextFile } from "../attachments/contextFiles";
import type { Distiller } from "../attachments/distill";
import type { Activity, ChatSession } from "../conversation/ChatSession";
import { nextMessageId, systemNote, userTurn, WAITING, type ChatMessage } from "../conversation/messages";
import { releaseAnsweringLock, takeAnsweringLock } from "../panels/answeringLock";
import { paperQuery } from "./agentBlocks";
import { finishedAnswer } from "./answer";
import { makeReportFile } from "./report";
import { contextBlock, historyFor } from "./request";

export interface Outgoing {
  text: string;
  files: readonly ContextFile[];
  distiller: Distiller;
  onOpenFile(file: { name: string; path: string; type: "file" }): void;
}

/** Starts a turn. Answers false when nothing was sent, and the user keeps what was written. */
export function sendMessage(session: ChatSession, outgoing: Outgoing): boolean {
  const text = outgoing.text.trim();
  if (text === "" || session.state.activity) return false;
  if (!takeAnsweringLock(session.panelId)) {
    session.append(
      systemNote("Another chat is answering right now. Send this when it finishes, or stop that one first."),
    );
    return false;
  }
  const images = outgoing.files.filter((file) => file.type === "image").map((file) => file.path);
  const question: ChatMessage = { id: nextMessageId(), role: "user", content: text, images };
  const answer: ChatMessage = { id: nextMessageId(), role: "assistant", content: WAITING };
  session.append(question, answer);
  session.store.setState({ activity: new Turn(session, question.id, answer.id, outgoing), progress: null });
  return true;
}

/** One question and its answer. What arrives goes to that answer alone, wherever the user is by then. */
class Turn implements Activity {
  readonly over: Promise<void>;
  private stopListening: (() => void) | undefined;

  constructor(
    private readonly session: ChatSession,
    private readonly questionId: string,
    private readonly answerId: string,
    outgoing: Outgoing,
  ) {
    this.over = this.run(outgoing);
  }

  private async run(outgoing: Outgoing): Promise<void> {
    try {
      const [result, papers] = await this.ask(outgoing);
      this.finish(result, papers);
      await makeReportFile(this.session, this.answerId, outgoing.onOpenFile);
    } catch (error) {
      this.finish({ error: `Error: ${messageOf(error)}` }, []);
    } finally {
      this.end();
    }
  }

  private async ask({ text, files, distiller }: Outgoing): Promise<[TurnAnswer, PaperResult[]]> {
    const { session } = this;
    const { projectId, projectDir } = session.project;
    const chat = bridge().geminiChatStream;
    if (!chat) throw new Error("The assistant is not available here.");

    const plan = await distiller.plan(files);
    const attachments = files.flatMap(({ path, name }) => {
      const mode = plan.get(path);
      return mode === "inline" || mode === "text" ? [{ path, name, mode }] : [];
    });
    session.update(this.questionId, (question) => ({ ...question, attachments }));
    const distilled = await distiller.textFor(files, plan);

    const { messages, chatId } = session.state;
    const systemInstruction = [contextBlock(projectDir, files, messages), distilled]
      .filter(Boolean)
      .join("\n\n");
    const query = paperQuery(text);
    this.stopListening = listen(session, this.answerId);
    return Promise.all([
      chat({
        messages: historyFor(messages),
        systemInstruction,
        projectId,
        projectDir,
        pinned: files.map((file) => file.path),
        chatId,
        turn: userTurn(messages, messages.length - 1),
      }),
      query ? searchPapers(query) : [],
    ]);
  }

  private finish(result: TurnAnswer, papers: readonly PaperResult[]): void {
    this.stopListening?.();
    const answer = this.session.state.messages.find((message) => message.id === this.answerId);
    if (!answer) return;
    const [finished = answer, ...more] = finishedAnswer(answer, result, papers);
    this.session.update(this.answerId, () => finished);
    if (more.length > 0) this.session.append(...more);
  }

  async stop(): Promise<void> {
    await bridge().stopAiGeneration?.();
    this.end();
  }

  /** The answer's last words may still be on their way after a stop; no more pieces are. */
  private end(): void {
    this.stopListening?.();
    if (this.session.state.activity !== this) return;
    // Nobody waits for an answer to the turn's questions any more.
    this.session.store.setState({ activity: null, progress: null, approvals: [] });
    releaseAnsweringLock(this.session.panelId);
  }
}

/**
 * An answer is read, not watched. Drawing it more often costs the page more than it gives the reader, and
 * the more of it comes at a time, the less: each character takes its part of a millisecond until the next.
 */
const UPDATE_EVERY = 120;
const MORE_FOR_EACH = 0.07;
const LATEST_UPDATE = 400;

/** Shows the pieces of an answer as they arrive, gathered. The answer shows the last ones and ends it. */
function listen(session: ChatSession, answerId: string): () => void {
  const cleaner = new AnswerCleaner();
  let raw = "";
  let waiting = "";
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pause = UPDATE_EVERY;
  const show = (): void => {
    clearTimeout(timer);
    timer = undefined;
    if (waiting === "") return;
    raw += waiting;
    const { cleanContent } = cleaner.add(waiting);
    pause = Math.min(UPDATE_EVERY + waiting.length * MORE_FOR_EACH, LATEST_UPDATE);
    waiting = "";
    const rawContent = raw;
    session.update(answerId, (answer) => ({ ...answer, content: cleanContent || WAITING, rawContent }));
  };
  const remove = bridge().onAiChatChunk?.((piece) => {
    waiting += piece;
    timer ??= setTimeout(show, pause);
  });
  let isOver = false;
  return () => {
    if (isOver) return;
    isOver = true;
    remove?.();
    show();
  };
}

async function searchPapers(query: string): Promise<PaperResult[]> {
  try {
    return (await bridge().searchPapers?.(query))?.results ?? [];
  } catch {
    return [];
  }
}
