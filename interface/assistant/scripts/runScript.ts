/*
 * Takes a script that an answer carries, runs it through the host's Python bridge and shows the
 * outcome on the same message. The run registers itself as the session's activity, which blocks a
 * second run until it is released. A result with an error leads to a request to the model, and a
 * script found in its reply is appended as a new pending message. Progress reaches the page
 * through updates of the message's code block and plan steps.
 */
import type { PythonRunResult } from "../../../bridge/python";
import { aiWorkspaceSubfolders, projectFolders } from "../../../bridge/rules/projectLayout";
import { joinPath } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";
import type { Activity, ChatSession } from "../conversation/ChatSession";
import { nextMessageId, type ChatMessage, type CodeBlock, type StepStatus } from "../conversation/messages";
import { scriptIn } from "../turn/agentBlocks";
import { contextBlock } from "../turn/request";

/**
 * Counts replacements, not runs: the first script has no `fixAttempt` and counts as 0, its fixes
 * carry 1, 2 and 3, and a failure of number 3 asks for no more.
 */
const MOST_FIXES = 3;
const LONGEST_NAME = 30;

/** Runs the script of a message. When it fails, the model is asked for a better one. */
export function runScript(session: ChatSession, messageId: string): void {
  const { projectId, projectDir } = session.project;
  const block = session.state.messages.find((message) => message.id === messageId)?.codeBlock;
  // Nothing happens for a message without a script, or while the session has another activity.
  if (!block || session.state.activity) return;
  if (!projectId || !projectDir) {
    notice(
      "Please select or create a research project before running simulations. This ensures your computations are logged and your environment is correctly configured.",
    );
    return;
  }
  // The constructor already starts the run, so the message is marked as running before the
  // activity is stored. `end` still finds the activity in place, because `run` awaits at least
  // once before it gets there.
  session.store.setState({ activity: new ScriptRun(session, messageId, block), progress: null });
}

class ScriptRun implements Activity {
  readonly over: Promise<void>;
  private readonly fileName: string;
  private isStopped = false;

  constructor(
    private readonly session: ChatSession,
    private readonly messageId: string,
    private readonly block: CodeBlock,
  ) {
    // Fixed once per run, because the exported file, the execution and the interrupt must all use
    // the same name.
    this.fileName = scriptFileName(block.code, new Date());
    this.over = this.run();
  }

  async stop(): Promise<void> {
    // Set before the interrupt is awaited, so that a run which fails because of it does not ask
    // for a fix.
    this.isStopped = true;
    await bridge().pythonInterrupt?.(this.session.project.projectId, this.fileName);
    this.end();
  }

  /**
   * Both `stop` and the end of `run` come here. The check keeps a run that finishes late from
   * clearing an activity that started after it was stopped.
   */
  private end(): void {
    if (this.session.state.activity !== this) return;
    this.session.store.setState({ activity: null, progress: null });
  }

  private async run(): Promise<void> {
    this.mark({ status: "running" }, "active");
    try {
      const result = await this.execute();
      this.mark({ status: result.error ? "error" : "success", result }, result.error ? "error" : "success");
      // The fix is awaited inside the run, so the session stays busy until the model has replied.
      if (result.error && !this.isStopped && (this.block.fixAttempt ?? 0) < MOST_FIXES) {
        await this.askForFix(errorText(result.error));
      }
    } catch (error) {
      console.error(`[Chat] The script did not run: ${messageOf(error)}`);
      // Reached when the host rejects a call or offers no Python, not when the script itself
      // reports an error. No fix is requested, as there is no script error to send.
      this.mark({ status: "error" }, "error");
    } finally {
      this.end();
    }
  }

  private async execute(): Promise<PythonRunResult> {
    const { projectId, projectDir } = this.session.project;
    const scripts = joinPath(projectDir, projectFolders.workspace, aiWorkspaceSubfolders.scripts);
    // Awaited first, so a rejected export ends the run before the script executes. A host without
    // this call skips the step.
    await bridge().pythonExportScript?.(this.block.code, joinPath(scripts, this.fileName));
    const execute = bridge().pythonExecute;
    if (!execute) throw new Error("This host runs no Python.");
    return execute(projectId, this.block.code, projectDir, "ai", this.fileName);
  }

  private mark(fields: Partial<CodeBlock>, step: StepStatus): void {
    // The message's present code block wins over the one captured at the start, and `fields` wins
    // over both. "active" touches pending steps alone: success, pending becomes success, active. A
    // final status is written to every step, whatever it was before.
    this.session.update(this.messageId, (message) => ({
      ...message,
      codeBlock: { ...this.block, ...message.codeBlock, ...fields },
      plan: message.plan && {
        ...message.plan,
        steps: message.plan.steps.map((entry) =>
          step === "active" && entry.status !== "pending" ? entry : { ...entry, status: step },
        ),
      },
    }));
  }

  private async askForFix(error: string): Promise<void> {
    // Read before the request, so messages added while the model works are not part of it. The
    // slice ends with the failed script's own message, and the error follows as the user's next
    // words.
    const { messages } = this.session.state;
    const failed = messages.findIndex((message) => message.id === this.messageId);
    try {
      const answer = await bridge().geminiChat?.([
        { role: "user", content: contextBlock(this.session.project.projectDir, [], messages) },
        ...messages.slice(0, failed + 1).map(({ role, content }) => ({ role, content })),
        { role: "user", content: fixRequest(error) },
      ]);
      const code = answer?.text && scriptIn(answer.text);
      // A stop during the request discards the reply. The new script is pending and is not started
      // here.
      if (code && !this.isStopped) this.session.append(fixMessage(answer.text ?? "", code, this.block));
    } catch (failure) {
      // Caught here, so that a failed request leaves the script's recorded result as it is.
      console.error(`[Chat] Auto-fix failed: ${messageOf(failure)}`);
    }
  }
}

function fixMessage(content: string, code: string, failed: CodeBlock): ChatMessage {
  return {
    id: nextMessageId(),
    role: "assistant",
    content,
    codeBlock: {
      code,
      language: "python",
      status: "pending",
      fixAttempt: (failed.fixAttempt ?? 0) + 1,
    },
  };
}

function fixRequest(error: string): string {
  return `The code failed with the following error:\n${error}\n\nPlease analyze the error and provide the FIXED code in a new \`\`\`python:run block. Do not provide a newline-by-newline explanation, just the fixed code.`;
}

function errorText(error: NonNullable<PythonRunResult["error"]>): string {
  // An object with an empty message is described by its type.
  return typeof error === "string" ? error : error.message || error.type;
}

/** Named after the script's title comment and the time. */
export function scriptFileName(code: string, now: Date): string {
  const title = /#\s*title:\s*(.+)/i.exec(code)?.[1]?.trim().toLowerCase();
  // Each character outside a-z and 0-9 becomes one underscore before the cut: "Heat flow (2D)"
  // gives `heat_flow__2d_`. In the time below, 10:20:30 becomes 10-20-30, since colons are not
  // allowed in Windows file names.
  const name = title?.replace(/[^a-z0-9]/g, "_").slice(0, LONGEST_NAME) ?? "simulation";
  return `${name}_${now.toISOString().slice(0, 19).replaceAll(":", "-")}.py`;
}
