import {
  stepCountIs,
  streamText,
  type ModelMessage,
  type StopCondition,
  type TextStreamPart,
  type ToolSet,
} from "ai";
import { BrokenOff, callSettings, countUsage, languageModel, type ChosenModel } from "../../assistant";
import type { Page } from "../../family";
import { toHistory, type HistoryEntry } from "./history";
import { withoutBlanks } from "./messages";
import type { TurnTools } from "./TurnTools";

interface Conversation {
  system: string;
  messages: ModelMessage[];
}

const MOST_STEPS = 50;
const MOST_REPEATS = 4;

/** Why a turn ended early, in words for the user. */
export class TurnEnded extends Error {}

/** What one model says in a turn, and what it does meanwhile. The window hears it piece by piece. */
export class Answer {
  text = "";
  /** The steps that are complete, and where their text ends. */
  private steps: { messages: Parameters<typeof toHistory>[0]; end: number } = { messages: [], end: 0 };

  constructor(
    private readonly page: Page,
    private readonly chosen: ChosenModel,
    private readonly tools: TurnTools,
    private readonly signal: AbortSignal,
  ) {}

  /** Settles when the model has come to an end; rejects when something else ended it. */
  async write({ system, messages }: Conversation, hasTools: boolean): Promise<void> {
    const { fullStream } = streamText({
      model: languageModel(this.chosen),
      system,
      messages,
      prepareStep: (step) => ({ messages: withoutBlanks(step.messages) }),
      tools: hasTools ? this.tools.all() : undefined,
      stopWhen: [stepCountIs(MOST_STEPS), repeatsItself],
      abortSignal: this.signal,
      ...callSettings(this.chosen),
      maxRetries: 1,
      // The stream reports errors too; by default they would also go to the terminal.
      onError: () => undefined,
      onStepFinish: ({ response }) => void (this.steps.messages = response.messages),
    });
    let ending = "";
    for await (const part of fullStream) ending = this.take(part) ?? ending;
    this.signal.throwIfAborted();
    if (ENDINGS[ending]) throw new TurnEnded(ENDINGS[ending]);
    if (this.text.trim() === "") throw new TurnEnded(NO_ANSWER);
  }

  /** What was said and done so far, also when it broke off, so that the model can go on from there. */
  get history(): HistoryEntry[] | undefined {
    const { messages, end } = this.steps;
    if (messages.length === 0) return undefined;
    const rest = this.text.slice(end).trim();
    const said = rest ? [...messages, { role: "assistant" as const, content: rest }] : messages;
    return toHistory(said, this.tools.touched);
  }

  /** Answers how a step ended. */
  private take(part: TextStreamPart<ToolSet>): string | undefined {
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
        countUsage(this.page, this.chosen, part.usage);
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
}

const NO_ANSWER = "The model returned no answer. Check the provider status or your network and try again.";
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
