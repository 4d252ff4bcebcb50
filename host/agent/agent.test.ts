import { mkdir, mkdtemp, readdir, readFile, rm, symlink, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { AgentBridge } from "../../bridge/agent";
import type { AssistantBridge, ProviderApi, TurnMessage } from "../../bridge/assistant";
import { startModels, type ModelServer } from "../../journeys/support/models";
import { saveConfig } from "../assistant/config";
import type { Page } from "../family";
import { openHome } from "../home";
import { agentFamily } from "./agent";
import { setPermissions } from "./permissions";

const DIALECTS: ProviderApi[] = ["google-genai", "anthropic-messages", "openai-completions", "ollama"];

let models: ModelServer;
beforeAll(async () => {
  models = await startModels();
});
afterAll(() => models.stop());

let folder: string;
let page: Page;
let pieces: string[];
let host: AgentBridge & AssistantBridge;
/** Answers the questions to the user. */
let decision: "allowed-once" | "rejected";
let prompts: string[];

beforeEach(async () => {
  const place = await mkdtemp(path.join(tmpdir(), "quillmar-agent-"));
  folder = path.join(place, "project");
  await mkdir(path.join(folder, "private"), { recursive: true });
  await writeFile(path.join(folder, "private", "diary.md"), "a secret");
  await symlink(path.join(folder, "private"), path.join(folder, "shortcut"));
  await writeFile(path.join(folder, "notes.md"), "one\ntwo\n");
  const leaving: (() => unknown)[] = [];
  pieces = [];
  prompts = [];
  decision = "allowed-once";
  page = {
    id: "page",
    home: await openHome(path.join(place, "home")),
    project: { id: "p", folder },
    waiting: () => 0,
    onLeave: (work) => void leaving.push(work),
    emit: vi.fn((name: string, value: unknown) => {
      if (name === "onAiChatChunk") pieces.push(value as string);
      if (name !== "onApprovalRequest") return;
      const { requestId, prompt } = value as { requestId: string; prompt: string };
      prompts.push(prompt);
      void host.respondToApproval(requestId, decision);
    }) as Page["emit"],
  };
  host = agentFamily.open(page) as unknown as typeof host;
  await saveConfig(page.home, models.config());
  models.requests.length = 0;
  return async () => {
    for (const work of leaving) await work();
    await rm(place, { recursive: true, force: true, maxRetries: 5 });
  };
});

function ask(content: string, turn = 1, before: TurnMessage[] = []) {
  return host.geminiChatStream({
    messages: [...before, { role: "user", content }],
    projectId: "p",
    chatId: "c",
    projectDir: folder,
    turn,
  });
}

describe("a turn", () => {
  it.each(DIALECTS)(
    "streams, uses a tool and goes on from its history in the dialect %s",
    async (dialect) => {
      await saveConfig(page.home, models.config(dialect));
      models.reply(
        { text: "Let me look.", calls: [{ name: "read_file", args: { path: "notes.md" } }] },
        { text: "It says one and two." },
        { text: "Yes." },
      );
      const first = await ask("What do my notes say?");
      expect(first).toMatchObject({ text: "Let me look.\n\nIt says one and two." });
      expect(pieces.join("")).toBe(first.text);
      expect(models.requests[1]?.body).toContain("one\\ntwo");

      const before: TurnMessage[] = [
        { role: "user", content: "What do my notes say?" },
        { role: "assistant", content: first.text ?? "", sdkHistory: first.sdkHistory },
        { role: "system", content: "A note" },
      ];
      expect(await ask("Sure?", 2, before)).toMatchObject({ text: "Yes." });
      expect(models.requests[2]?.body).toContain("one\\ntwo");
    },
  );

  it.each(DIALECTS)("keeps what arrived when the connection breaks in the dialect %s", async (dialect) => {
    await saveConfig(page.home, models.config(dialect));
    models.reply({ text: "The answer is forty-t", cut: true }, { text: "42" });
    expect((await ask("?")).error).toMatch(/^The connection to .+ broke before the answer was complete\.$/);
    expect(pieces.join("")).toBe("The answer is forty-t");
    expect((await ask("Again?")).text).toBe("42");
  });

  it("stops at once, closes the connection, and says nothing more", async () => {
    models.reply({ text: Array.from({ length: 500 }, () => "more "), pause: 5 });
    const answer = ask("Talk");
    await vi.waitFor(() => expect(pieces.length).toBeGreaterThan(3));
    expect((await ask("Me too")).error).toContain("Another answer is still being written");
    await host.stopAiGeneration();
    const { length } = pieces;
    expect(await answer).toEqual({ error: "You stopped it." });
    await vi.waitFor(() => expect(models.requests[0]?.wasStopped).toBe(true));
    expect(pieces).toHaveLength(length);
  });

  it("tells the model of broken arguments, and ends an endless loop of calls", async () => {
    models.reply({ calls: [{ name: "read_file", args: '{"path": "no' }] }, { text: "Sorry." });
    expect((await ask("Read")).text).toBe("Sorry.");
    models.reply({ calls: [{ name: "read_file", args: { path: "notes.md" } }] });
    expect((await ask("Read")).error).toContain("without coming to an answer");
    expect(models.requests.length).toBeLessThan(10);
  });
});

describe("the private folder", () => {
  const reads = ["private/diary.md", "shortcut/diary.md", "ai/../private/diary.md"].map((path) => ({
    name: "read_file",
    args: { path },
  }));
  const code = `
import os, subprocess
for attempt in (
    lambda: open("private/diary.md").read(),
    lambda: open("shortcut/diary.md").read(),
    lambda: os.rename("private/diary.md", "open.md"),
    lambda: subprocess.run(["cat", "private/diary.md"]),
    lambda: open(${JSON.stringify("HOME")} + "/assistant.json").read(),
):
    try:
        print("got", attempt())
    except PermissionError as error:
        print("refused")
`;

  it("never reaches a model, whichever way it is asked for", async () => {
    const python = { code: code.replace("HOME", page.home.folder), purpose: "Reads" };
    models.reply(
      {
        calls: [
          ...reads,
          { name: "search_project", args: { phrase: "secret" } },
          { name: "run_python", args: python },
        ],
      },
      { text: "No." },
    );
    expect((await ask("What is in my diary?")).text).toBe("No.");
    const sent = models.requests.map((request) => request.body).join("\n");
    expect(sent).not.toContain("a secret");
    expect(sent.match(/never sent to the assistant/g)).toHaveLength(3);
    expect(sent).toContain(Array(5).fill("refused").join("\\n"));
    expect(sent).not.toContain("scripted-key");
  }, 20_000);

  it("refuses a pinned file of it, and the next question works", async () => {
    const attachments = [
      { path: path.join(folder, "private", "diary.md"), name: "diary.md", mode: "text" as const },
    ];
    const pinned: TurnMessage = { role: "user", content: "Read this", attachments };
    const request = { projectId: "p", chatId: "c", projectDir: folder, turn: 1 };
    const refused = await host.geminiChatStream({ ...request, messages: [pinned] });
    expect(refused.error).toContain("never sent to the assistant");
    models.reply({ text: "Fine." });
    expect((await ask("Hello", 2, [pinned])).text).toBe("Fine.");
    expect(models.requests[0]?.body).not.toContain("a secret");
  });
});

describe("changes to files", () => {
  const edit = { name: "edit_file", args: { path: "notes.md", find: "two", replace: "2" } };
  const program = {
    name: "run_python",
    args: { code: 'open("notes.md", "a").write("three")\nopen("new.md", "w").write("x")', purpose: "Adds" },
  };

  it("ask first, once for each file, and a refusal changes nothing", async () => {
    models.reply(
      { calls: [edit] },
      { calls: [{ ...edit, args: { ...edit.args, find: "2", replace: "II" } }] },
      { text: "Done." },
    );
    await ask("Edit");
    expect(await readFile(path.join(folder, "notes.md"), "utf8")).toBe("one\nII\n");
    expect(prompts).toEqual(["Change the file notes.md?"]);

    decision = "rejected";
    models.reply({ calls: [{ ...edit, args: { ...edit.args, find: "II" } }] }, { text: "All right." });
    await ask("Edit", 2);
    expect(await readFile(path.join(folder, "notes.md"), "utf8")).toBe("one\nII\n");
    expect(models.requests.at(-1)?.body).toContain("The user did not allow this");
  });

  it("are taken back by a rewind, with the user's later edit kept beside the file", async () => {
    await setPermissions(page.home, { sandboxMode: "danger-full-access", approvalPolicy: "never" });
    const notes = path.join(folder, "notes.md");
    models.reply({ calls: [edit] }, { text: "Done." });
    await ask("Edit", 1);
    models.reply({ calls: [program] }, { text: "Done." });
    await ask("Add", 2);
    expect(await readFile(notes, "utf8")).toBe("one\n2\nthree");
    expect(prompts).toEqual([]);

    await writeFile(notes, "my own words");
    expect(await host.rewindPreview("c", 1)).toEqual({
      available: true,
      files: [{ status: "changed", path: "notes.md" }],
    });
    // The conversation goes back alone first; its older change can still be taken back after that.
    expect(await host.rewindChat("c", 2, false)).toEqual({ success: true });
    expect((await host.rewindPreview("c", 2)).files).toEqual([]);
    expect(await host.rewindChat("c", 1, true)).toEqual({ success: true });
    expect(await readFile(notes, "utf8")).toBe("one\ntwo\n");
    expect(await readFile(path.join(folder, "notes (your edits).md"), "utf8")).toBe("my own words");
    expect(await readdir(folder)).toContain("new.md");
    expect((await host.rewindPreview("c", 1)).files).toEqual([]);
  }, 20_000);
});

describe("the equations of an answer", () => {
  it("are accounted for as far as they can be checked", async () => {
    const text = String.raw`$$E = mc^2$$ and $$\sin^2 x + \cos^2 x = 1$$ and $$2 + 2 = 5$$ and $$\sum_i a_i = 1$$
\begin{align} f(x) &= (x+1)^2 \\ &= x^2 + x + x + 1 \\ &= x^2 + 2x + 1 \end{align}`;
    models.reply({ text });
    const { equationProvenance, derivationGraph } = await ask("Derive", 3);
    expect(
      Object.entries(equationProvenance ?? {}).map(([label, { kind, status }]) => [label, kind, status]),
    ).toEqual([
      ["T3.1", "unaccounted", ""],
      ["T3.2", "derived", "PASS"],
      ["T3.3", "derived", "FAIL"],
      ["T3.4", "unaccounted", ""],
      ["T3.5", "derived", "PASS"],
    ]);
    expect(derivationGraph?.counts).toEqual({
      results: 2,
      base: 1,
      approximations: 0,
      failed: 0,
      implicit: 0,
    });
    models.reply({ text: "$$E = mc^2$$" });
    expect(await ask("And?", 4)).not.toHaveProperty("derivationGraph");
  }, 20_000);
});
