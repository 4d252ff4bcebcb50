import type { ToolSet } from "ai";
import type { TurnRequest } from "../../../bridge/assistant";
import type { Page } from "../../family";
import type { Approvals } from "../approvals";
import { getPermissions } from "../permissions";
import { ConversationChanges } from "../rewind/changes";
import { toolsFor } from "../tools/tools";

/** The tools as one turn uses them: one after another, with the user's leave, and never after its end. */
export class TurnTools {
  /** Models ask for several tools at once. If those ran together, one change would undo another. */
  private last: Promise<unknown> = Promise.resolve();
  /** What the user has allowed for this turn. */
  private readonly allowed = new Set<string>();
  /** The files that calls have changed, by the call's id. */
  readonly touched = new Map<string, string[]>();

  constructor(
    private readonly page: Page,
    private readonly request: TurnRequest,
    private readonly approvals: Approvals,
    private readonly signal: AbortSignal,
  ) {}

  /** Settles when no tool is at work. */
  get idle(): Promise<unknown> {
    return this.last;
  }

  all(): ToolSet {
    const { projectDir, projectId, chatId, turn, messages } = this.request;
    const tools = toolsFor({
      page: this.page,
      folder: projectDir,
      projectId,
      turn: turn ?? messages.filter((message) => message.role === "user").length,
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

  /** Shows what is being done; nothing in particular when empty. */
  tell(progress: string): void {
    if (!this.signal.aborted) this.page.emit("onAgentProgress", progress);
  }

  private afterOthers(work: () => Promise<unknown>): Promise<unknown> {
    const running = this.last.then(async () => {
      this.signal.throwIfAborted();
      try {
        return await work();
      } finally {
        this.tell("");
      }
    });
    this.last = running.catch(() => undefined);
    return running;
  }

  private async mayChange(subject: string, prompt: string): Promise<boolean> {
    const { approvalPolicy } = await getPermissions(this.page.home);
    if (approvalPolicy === "never" || this.allowed.has(subject)) return !this.signal.aborted;
    const isAllowed = await this.approvals.ask(prompt, this.signal);
    if (isAllowed) this.allowed.add(subject);
    return isAllowed;
  }
}
