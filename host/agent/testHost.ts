import { mkdir, mkdtemp, rm, symlink, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, beforeEach } from "vitest";
import type { AgentBridge } from "../../bridge/agent";
import type {
  AssistantBridge,
  ProviderApi,
  TurnAnswer,
  TurnMessage,
  TurnRequest,
} from "../../bridge/assistant";
import { startModels, type ModelServer } from "../../journeys/support/models";
import { saveConfig } from "../assistant/config";
import type { Page } from "../family";
import { openHome } from "../home";
import { agentFamily } from "./agent";

/** One of each kind, with the dialect that it speaks. */
export const SERVICES: [provider: string, dialect: ProviderApi][] = [
  ["google", "google-genai"],
  ["anthropic", "anthropic-messages"],
  ["openai", "openai-completions"],
  ["deepseek", "openai-completions"],
  ["ollama", "ollama"],
];

/** A window of the host with a project of its own and scripted models. Anew for each test. */
export class TestHost {
  models!: ModelServer;
  /** The project: "notes.md", a private diary, and "shortcut", a link to the private folder. */
  folder = "";
  page!: Page;
  host!: AgentBridge & AssistantBridge;
  /** What the page was told, in order. */
  events: { name: string; value: unknown }[] = [];
  /** What the user answers when the assistant asks. */
  decision: "allowed-once" | "rejected" = "allowed-once";
  /** What happens between a question to the user and the answer. */
  beforeDecision: () => Promise<void> = async () => undefined;
  private leaving: (() => unknown)[] = [];

  async open(): Promise<() => Promise<void>> {
    const place = await mkdtemp(path.join(tmpdir(), "quillmar-agent-"));
    this.folder = path.join(place, "project");
    await mkdir(path.join(this.folder, "private"), { recursive: true });
    await writeFile(path.join(this.folder, "private", "diary.md"), "a secret");
    await symlink(path.join(this.folder, "private"), path.join(this.folder, "shortcut"));
    await writeFile(path.join(this.folder, "notes.md"), "one\ntwo\n");
    this.events = [];
    this.leaving = [];
    this.decision = "allowed-once";
    this.beforeDecision = async () => undefined;
    this.page = {
      id: "page",
      home: await openHome(path.join(place, "home")),
      project: { id: "p", folder: this.folder },
      waiting: () => 0,
      onLeave: (work) => void this.leaving.push(work),
      emit: ((name: string, value: unknown) => {
        this.events.push({ name, value });
        if (name !== "onApprovalRequest") return;
        const { requestId } = value as { requestId: string };
        void this.beforeDecision().then(() => this.host.respondToApproval(requestId, this.decision));
      }) as Page["emit"],
    };
    this.host = agentFamily.open(this.page) as unknown as typeof this.host;
    await this.use("openai", "openai-completions");
    this.models.requests.length = 0;
    return async () => {
      await this.leave();
      await rm(place, { recursive: true, force: true, maxRetries: 5 });
    };
  }

  /** The window goes. */
  async leave(): Promise<void> {
    for (const work of this.leaving) await work();
  }

  use(provider: string, dialect: ProviderApi): Promise<void> {
    return saveConfig(this.page.home, this.models.config(dialect, provider));
  }

  ask(
    question: string | TurnMessage,
    turn = 1,
    before: TurnMessage[] = [],
    more: Partial<TurnRequest> = {},
  ): Promise<TurnAnswer> {
    const message: TurnMessage =
      typeof question === "string" ? { role: "user", content: question } : question;
    const { folder: projectDir } = this;
    return this.host.geminiChatStream({
      messages: [...before, message],
      projectId: "p",
      chatId: "c",
      projectDir,
      turn,
      ...more,
    });
  }

  /** The values of one listener's events. */
  heard(name: string): unknown[] {
    return this.events.filter((event) => event.name === name).map((event) => event.value);
  }

  get streamed(): string {
    return this.heard("onAiChatChunk").join("");
  }

  get prompts(): string[] {
    return this.heard("onApprovalRequest").map((request) => (request as { prompt: string }).prompt);
  }

  /** Everything that models were sent. */
  get sent(): string {
    return this.models.requests.map((request) => request.body).join("\n");
  }

  file(name: string): string {
    return path.join(this.folder, name);
  }
}

export function testHostForEach(): TestHost {
  const host = new TestHost();
  beforeAll(async () => {
    host.models = await startModels();
  });
  beforeEach(() => host.open());
  afterAll(() => host.models.stop());
  return host;
}
