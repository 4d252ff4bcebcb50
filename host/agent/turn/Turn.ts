import { stepCountIs, streamText, type StopCondition, type TextStreamPart, type ToolSet } from "ai";
import type { TurnAnswer, TurnRequest } from "../../../bridge/assistant";
import { privateNotice } from "../../../bridge/rules/paths";
import {
  BrokenOff,
  callSettings,
  chooseModel,
  countUsage,
  languageModel,
  largestFile,
  loadConfig,
  modelFailure,
  NoModel,
  refusesContent,
  refusesTools,
  runBeforeRequest,
  settingsFault,
  type ChosenModel,
} from "../../assistant";
import type { Page } from "../../family";
import { isPrivateFile } from "../../files/privateFolder";
import type { Approvals } from "../approvals";
import { accountForEquations } from "../equations/account";
import { toHistory } from "./history";
import { turnInstruction } from "./instruction";
import { toModelMessages, withoutBlanks } from "./messages";
import type { RefusedFiles } from "./RefusedFiles";
import { TurnTools } from "./TurnTools";

const MOST_STEPS = 50;
const MOST_REPEATS = 4;

/** Why a turn ended early, in words for the user. */
class TurnEnded extends Error {}

/** One question and everything that is done to answer it. It speaks to its window until it is over. */
export class Turn {
  private readonly stopping = new AbortController();
  private readonly tools: TurnTools;
  private text = "";
  /** The steps that are complete, and where their text ends. */
  private steps: { messages: Parameters<typeof toHistory>[0]; end: number } = { messages: [], end: 0 };
  /** Settles when nothing more can come. */
  readonly over: Promise<TurnAnswer>;

  constructor(
    private readonly page: Page,
    private readonly request: TurnRequest,
    approvals: Approvals,
    /** Kept from turn to turn. */
    private readonly refusedFiles: RefusedFiles,
  ) {
    this.tools = new TurnTools(page, request, approvals, this.signal);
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
        error: await this.reasonFor(error, chosen),
        refusalReason: settingsFault(error),
        ...this.historySoFar(),
      };
    } finally {
      // A tool may still be at work when the stream has ended.
      this.stopping.abort();
      await this.tools.idle;
    }
  }

  private async reasonFor(error: unknown, chosen: ChosenModel | null): Promise<string> {
    if (this.signal.aborted) return "You stopped it.";
    if (error instanceof TurnEnded || !chosen) return messageOf(error);
    if (refusesContent(error, chosen)) {
      const files = this.request.messages.flatMap((message) => message.attachments ?? []);
      await this.refusedFiles.add(
        chosen.pin,
        files.map((file) => file.path),
      );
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
    return { sdkHistory: toHistory(said, this.tools.touched) };
  }

  private async answer(chosen: ChosenModel): Promise<TurnAnswer> {
    await this.refusePrivateFiles();
    await runBeforeRequest(chosen, this.signal);
    const hasProject = this.request.projectDir !== "";
    const added = await this.converse(chosen, hasProject).catch((error: unknown) => {
      if (!hasProject || this.text !== "" || !refusesTools(error)) throw error;
      return this.converse(chosen, false);
    });
    const { text } = this;
    if (text.trim() === "") {
      throw new TurnEnded(
        "The model returned no answer. Check the provider status or your network and try again.",
      );
    }
    // The answer is complete: stopping now only leaves the check out.
    this.tools.tell("Checking the equations");
    const equations = await accountForEquations(this.page, this.request, text, this.signal).catch(() => ({}));
    return { text, sdkHistory: toHistory(added, this.tools.touched), ...equations };
  }

  /** Streams the answer, using tools on the way, and gives what it adds to the conversation. */
  private async converse(chosen: ChosenModel, hasTools: boolean): Promise<Parameters<typeof toHistory>[0]> {
    const { messages, systemInstruction, projectDir } = this.request;
    const result = streamText({
      model: languageModel(chosen),
      system: turnInstruction(systemInstruction, hasTools),
      messages: await toModelMessages(messages, {
        projectFolder: projectDir,
        hasTools,
        largest: (mediaType) => largestFile(chosen, mediaType),
        hasRefused: (path) => this.refusedFiles.has(chosen.pin, path),
      }),
      prepareStep: (step) => ({ messages: withoutBlanks(step.messages) }),
      tools: hasTools ? this.tools.all() : undefined,
      stopWhen: [stepCountIs(MOST_STEPS), repeatsItself],
      abortSignal: this.signal,
      ...callSettings(chosen),
      maxRetries: 1,
      // The stream reports errors too; by default they would also go to the terminal.
      onError: () => undefined,
      onStepFinish: ({ response }) => void (this.steps.messages = response.messages),
    });
    let ending = "";
    for await (const part of result.fullStream) ending = this.take(part, chosen) ?? ending;
    this.signal.throwIfAborted();
    if (ENDINGS[ending]) throw new TurnEnded(ENDINGS[ending]);

    return (await result.response).messages;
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
    const { messages, pinned = [], projectDir } = this.request;
    const attached = messages.at(-1)?.attachments ?? [];
    for (const path of [...pinned, ...attached.map((file) => file.path)]) {
      if (await isPrivateFile(path, projectDir)) throw new TurnEnded(privateNotice(path));
    }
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
