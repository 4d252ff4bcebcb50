import { stepCountIs, streamText, type StopCondition, type TextStreamPart, type ToolSet } from "ai";
import type { TurnAnswer, TurnRequest } from "../../../bridge/assistant";
import { privateNotice } from "../../../bridge/rules/paths";
import {
  BrokenOff,
  chooseModel,
  countUsage,
  languageModel,
  loadConfig,
  modelFailure,
  NoModel,
  readsFile,
  refusesContent,
  runBeforeRequest,
  settingsFault,
  type ChosenModel,
} from "../../assistant";
import type { Page } from "../../family";
import { isPrivateFile } from "../../files/privateFolder";
import type { Approvals } from "../approvals";
import { accountForEquations } from "../equations/account";
import { getPermissions } from "../permissions";
import { ConversationChanges } from "../rewind/changes";
import { toolsFor } from "../tools/tools";
import { toHistory } from "./history";
import { turnInstruction } from "./instruction";
import { toModelMessages } from "./messages";

const MOST_STEPS = 50;
const MOST_REPEATS = 4;
/** In tokens. */
const LONGEST_ANSWER = 32_000;

/** Why a turn ended early, in words for the user. */
class TurnEnded extends Error {}

/** One question and everything that is done to answer it. It speaks to its window until it is over. */
export class Turn {
  private readonly stopping = new AbortController();
  /** Models ask for several tools at once. They run one after another, so that no change is lost. */
  private lastTool: Promise<unknown> = Promise.resolve();
  /** Subjects that the user has allowed for this turn. */
  private readonly allowed = new Set<string>();
  private readonly touched = new Map<string, string[]>();
  private text = "";
  /** The steps that are complete, and where their text ends. */
  private steps: { messages: Parameters<typeof toHistory>[0]; end: number } = { messages: [], end: 0 };
  /** Settles when nothing more can come. */
  readonly over: Promise<TurnAnswer>;

  constructor(
    private readonly page: Page,
    private readonly request: TurnRequest,
    private readonly approvals: Approvals,
    /** Files that providers did not take, by model and path. Kept from turn to turn. */
    private readonly refused: Set<string>,
  ) {
    this.over = this.run();
  }

  async stop(): Promise<void> {
    this.stopping.abort();
    await this.over;
  }

  private get signal(): AbortSignal {
    return this.stopping.signal;
  }

  private async run(): Promise<TurnAnswer> {
    let chosen: ChosenModel | null = null;
    try {
      chosen = chooseModel(await loadConfig(this.page.home), "chat");
      return await this.answer(chosen);
    } catch (error) {
      if (error instanceof NoModel) return { error: error.message, refusalReason: error.reason };
      return {
        error: this.reasonFor(error, chosen),
        refusalReason: settingsFault(error),
        ...this.historySoFar(),
      };
    } finally {
      // A tool may still be at work when the stream has ended.
      this.stopping.abort();
      await this.lastTool;
    }
  }

  private reasonFor(error: unknown, chosen: ChosenModel | null): string {
    if (this.signal.aborted) return "You stopped it.";
    if (error instanceof TurnEnded || !chosen) return messageOf(error);
    if (refusesContent(error, chosen)) {
      const files = this.request.messages.flatMap((message) => message.attachments ?? []);
      for (const { path } of files) this.refused.add(`${chosen.pin} ${path}`);
    }
    this.page.home.log.write("agent", `A turn with ${chosen.pin} failed: ${(error as Error).name}`);
    return modelFailure(error, chosen);
  }

  /** What was done before the turn broke off, so that the model can go on from there. */
  private historySoFar(): Pick<TurnAnswer, "sdkHistory"> {
    const { messages, end } = this.steps;
    if (messages.length === 0) return {};
    const rest = this.text.slice(end).trim();
    const said = rest ? [...messages, { role: "assistant" as const, content: rest }] : messages;
    return { sdkHistory: toHistory(said, this.touched) };
  }

  private async answer(chosen: ChosenModel): Promise<TurnAnswer> {
    const { messages, systemInstruction, projectDir } = this.request;
    await this.refusePrivateFiles();
    await runBeforeRequest(chosen, this.signal);
    const result = streamText({
      model: languageModel(chosen),
      system: turnInstruction(systemInstruction),
      messages: await toModelMessages(messages, {
        projectFolder: projectDir,
        reads: (mediaType) => readsFile(chosen, mediaType),
        hasRefused: (path) => this.refused.has(`${chosen.pin} ${path}`),
      }),
      tools: projectDir ? this.tools() : undefined,
      stopWhen: [stepCountIs(MOST_STEPS), repeatsItself],
      abortSignal: this.signal,
      // Where the service wants a limit, the library would take a low one for models that it does not know.
      maxOutputTokens: chosen.info.api === "anthropic-messages" ? LONGEST_ANSWER : undefined,
      maxRetries: 1,
      // The stream reports errors too; by default they would also go to the terminal.
      onError: () => undefined,
      onStepFinish: ({ response }) => void (this.steps.messages = response.messages),
    });
    let ending = "";
    for await (const part of result.fullStream) ending = this.take(part, chosen) ?? ending;
    this.signal.throwIfAborted();
    if (ENDINGS[ending]) throw new TurnEnded(ENDINGS[ending]);

    const { text } = this;
    const { messages: added } = await result.response;
    // The answer is complete: stopping now only leaves the check out.
    this.tell("Checking the equations");
    const equations = await accountForEquations(this.page, this.request, text, this.signal).catch(() => ({}));
    return { text, sdkHistory: toHistory(added, this.touched), ...equations };
  }

  /** Answers how a step ended. */
  private take(part: TextStreamPart<ToolSet>, chosen: ChosenModel): string | undefined {
    switch (part.type) {
      case "error":
        throw part.error;
      case "text-start":
        // Between two steps the model has used a tool, and begins a new paragraph.
        if (this.text !== "" && !this.text.endsWith("\n")) this.say("\n\n");
        return undefined;
      case "text-delta":
        this.say(part.text);
        return undefined;
      case "finish-step":
        this.steps.end = this.text.length;
        countUsage(this.page, chosen, part.usage);
        if (part.finishReason === "other" && !part.rawFinishReason) throw new BrokenOff();
        return part.finishReason;
      default:
        return undefined;
    }
  }

  private say(piece: string): void {
    if (this.signal.aborted || piece === "") return;
    this.text += piece;
    this.page.emit("onAiChatChunk", piece);
  }

  /** Earlier messages leave such files out by themselves, so that the next question works. */
  private async refusePrivateFiles(): Promise<void> {
    for (const { path } of this.request.messages.at(-1)?.attachments ?? []) {
      if (await isPrivateFile(path, this.request.projectDir)) throw new TurnEnded(privateNotice(path));
    }
  }

  private tools(): ToolSet {
    const { projectDir, projectId, chatId, turn } = this.request;
    const tools = toolsFor({
      page: this.page,
      folder: projectDir,
      projectId,
      turn: turn ?? this.request.messages.filter((message) => message.role === "user").length,
      changes: new ConversationChanges(this.page.home, chatId),
      touched: this.touched,
      signal: this.signal,
      mayChange: (subject, prompt) => this.mayChange(subject, prompt),
      tell: (progress) => this.tell(progress),
    });
    for (const tool of Object.values(tools)) {
      const { execute } = tool;
      tool.execute = (...values: Parameters<NonNullable<typeof execute>>) =>
        this.afterOthers(async () => (await execute?.(...values)) as unknown);
    }
    return tools;
  }

  private afterOthers(work: () => Promise<unknown>): Promise<unknown> {
    const running = this.lastTool.then(async () => {
      this.signal.throwIfAborted();
      try {
        return await work();
      } finally {
        this.tell("");
      }
    });
    this.lastTool = running.catch(() => undefined);
    return running;
  }

  /** What is being done; nothing in particular when empty. */
  private tell(progress: string): void {
    if (!this.signal.aborted) this.page.emit("onAgentProgress", progress);
  }

  private async mayChange(subject: string, prompt: string): Promise<boolean> {
    if (this.signal.aborted) return false;
    const { approvalPolicy } = await getPermissions(this.page.home);
    if (approvalPolicy === "never" || this.allowed.has(subject)) return true;
    const isAllowed = await this.approvals.ask(prompt, this.signal);
    if (isAllowed) this.allowed.add(subject);
    return isAllowed;
  }
}

const ENDINGS: Record<string, string | undefined> = {
  "tool-calls": "The assistant went on using its tools without coming to an answer. Ask it more precisely.",
  length: "The answer reached the length that the model may write at once. Ask it to go on.",
  "content-filter": "The provider held the rest of the answer back.",
  error: "The provider ended the answer with an error. Ask again.",
};

/** The same calls again and again lead nowhere. */
const repeatsItself: StopCondition<ToolSet> = ({ steps }) => {
  const last = steps
    .slice(-MOST_REPEATS)
    .map((step) => JSON.stringify(step.toolCalls.map(({ toolName, input }) => [toolName, input])));
  return last.length === MOST_REPEATS && last[0] !== "[]" && new Set(last).size === 1;
};

function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
