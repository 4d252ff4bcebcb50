/*
 * Carries one question from the choice of the model to the finished answer, and reports failures
 * as part of the result instead of rejecting. Work starts in the constructor: the model is chosen,
 * private files are refused, the answer is streamed, and its equations are checked at the end. The
 * model, the tools and the check share one abort signal, which is set by the user's stop and also
 * when the turn ends by itself. The result is handed out only when the tools are idle.
 */
import type { TurnAnswer, TurnRequest } from "../../../bridge/assistant";
import { privateNotice } from "../../../bridge/rules/paths";
import {
  chooseModel,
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
import { Answer, TurnEnded } from "./Answer";
import { turnInstruction } from "./instruction";
import { toModelMessages } from "./messages";
import type { RefusedFiles } from "./RefusedFiles";
import { TurnTools } from "./TurnTools";

/** One question and everything that is done to answer it. It speaks to its window until it is over. */
export class Turn {
  private readonly stopping = new AbortController();
  private readonly tools: TurnTools;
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
    // Has to come last, because `run` starts at once and relies on `tools`.
    this.over = this.run();
  }

  /**
   * Waits for the whole turn, so a caller that goes on afterwards finds no tool of it still at
   * work.
   */
  async stop(): Promise<void> {
    this.stopping.abort();
    await this.over;
  }

  private get signal(): AbortSignal {
    return this.stopping.signal;
  }

  private async run(): Promise<TurnAnswer> {
    try {
      // Without `await` here, the `finally` below would abort the turn while it is still being
      // answered, and the `catch` would miss its errors.
      return await this.answerWith(chooseModel(await loadConfig(this.page.home), "chat"));
    } catch (error) {
      return { error: messageOf(error), refusalReason: error instanceof NoModel ? error.reason : undefined };
    } finally {
      // A tool may still be at work when the stream has ended.
      this.stopping.abort();
      // Calls still in the queue fail on the aborted signal as their turn comes, so this waits
      // only for the one already at work.
      await this.tools.idle;
    }
  }

  private async answerWith(chosen: ChosenModel): Promise<TurnAnswer> {
    const answer = new Answer(this.page, chosen, this.tools, this.signal);
    try {
      await this.refusePrivateFiles();
      await runBeforeRequest(chosen, this.signal);
      await this.write(answer, chosen);
    } catch (error) {
      const reason = await this.reasonFor(error, chosen);
      // The steps finished before the failure go along, so that the next question can build on
      // them; before the first finished step there is no history.
      return { error: reason, refusalReason: settingsFault(error), sdkHistory: answer.history };
    }
    // The answer is complete: stopping now only leaves the check out.
    const { text, history: sdkHistory } = answer;
    this.tools.tell("Checking the equations");
    // A check that fails adds nothing, so it cannot cost the user an answer that is already
    // complete.
    const equations = await accountForEquations(this.page, this.request, text, this.signal).catch(() => ({}));
    return { text, sdkHistory, ...equations };
  }

  /** With tools, unless there is no project for them or the model cannot use any. */
  private async write(answer: Answer, chosen: ChosenModel): Promise<void> {
    const { messages, systemInstruction, projectDir } = this.request;
    const attempt = async (hasTools: boolean): Promise<void> => {
      const system = turnInstruction(systemInstruction, hasTools);
      const receiver = {
        projectFolder: projectDir,
        hasTools,
        largest: (mediaType: string) => largestFile(chosen, mediaType),
        // Refusals are kept by model, so a file that one model did not take is still offered to
        // another.
        hasRefused: (path: string) => this.refusedFiles.has(chosen.pin, path),
      };
      // Instruction and messages are built anew for each attempt, since both depend on whether
      // there are tools.
      await answer.write({ system, messages: await toModelMessages(messages, receiver) }, hasTools);
    };
    const hasProject = projectDir !== "";
    await attempt(hasProject).catch((error: unknown) => {
      // The second attempt is made only while nothing has been said: the window has already
      // received earlier text, and a new answer would be appended to it.
      if (!hasProject || answer.text !== "" || !refusesTools(error)) throw error;
      return attempt(false);
    });
  }

  private async reasonFor(error: unknown, chosen: ChosenModel): Promise<string> {
    // Comes first, because an abort can surface as all kinds of errors and would otherwise be
    // logged as a failure. The signal can only come from `stop` here, as `run` aborts later.
    if (this.signal.aborted) return "You stopped it.";
    if (error instanceof TurnEnded) return error.message;
    if (refusesContent(error, chosen)) {
      // Takes the attachments of all messages, not just the newest. `RefusedFiles` also notes size
      // and time of change, so an edited file gets another chance.
      const files = this.request.messages.flatMap((message) => message.attachments ?? []);
      await this.refusedFiles.add(
        chosen.pin,
        files.map((file) => file.path),
      );
    }
    this.page.home.log.write("agent", `A turn with ${chosen.pin} failed: ${(error as Error).name}`);
    return modelFailure(error, chosen);
  }

  /** Earlier messages leave such files out by themselves, so that the next question works. */
  private async refusePrivateFiles(): Promise<void> {
    const { messages, pinned = [], projectDir } = this.request;
    // Only the newest message is checked, together with the pinned files. One private file among
    // them ends the turn before anything is sent to the model.
    const attached = messages.at(-1)?.attachments ?? [];
    for (const path of [...pinned, ...attached.map((file) => file.path)]) {
      if (await isPrivateFile(path, projectDir)) throw new TurnEnded(privateNotice(path));
    }
  }
}

function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
