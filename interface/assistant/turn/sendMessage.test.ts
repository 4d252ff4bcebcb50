/*
 * Runs whole turns against a fake host whose replies the tests release by hand. Requests are
 * collected in `turns` and stream callbacks in `listeners`, so a test can speak, stop and answer
 * in any order. The cases cover two chats competing for one answering lock, and what a request
 * contains after the context was cleared.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { TurnAnswer, TurnRequest } from "../../../bridge/assistant";
import { Distiller } from "../attachments/distill";
import { ChatSession } from "../conversation/ChatSession";
import { CONTEXT_CLEARED_NOTE, systemNote } from "../conversation/messages";
import { sendMessage } from "./sendMessage";

/** A host whose answers end when the test says so. */
const listeners = new Set<(piece: string) => void>();
/**
 * Each entry keeps the resolver of its pending request, so calling `end` is what finishes that
 * turn.
 */
const turns: { request: TurnRequest; end(answer: TurnAnswer): void }[] = [];
/**
 * A piece reaches every listener, as it carries no mark of the chat it belongs to.
 */
const say = (piece: string): void => listeners.forEach((listener) => listener(piece));

beforeEach(() => {
  turns.length = 0;
  globalThis.desktopBridge = {
    geminiChatStream: (request) =>
      new Promise((end) => {
        turns.push({ request, end });
      }),
    onAiChatChunk(callback) {
      listeners.add(callback);
      return () => listeners.delete(callback);
    },
    stopAiGeneration: async () => {},
    // The reported sizes decide how files travel: a PDF counts as 5 MB, anything else as 100
    // bytes.
    statFile: async (path) => ({
      success: true,
      size: path.endsWith(".pdf") ? 5e6 : 100,
      mtime: 1,
      isFile: true,
    }),
    extractMarkdown: async () => ({ text: "extracted" }),
  };
});

async function startTurn(session: ChatSession, text: string, files: string[] = []) {
  const before = turns.length;
  const isSent = sendMessage(session, {
    text,
    files: files.map((path) => ({ path, name: path, type: "pdf" as const })),
    distiller: new Distiller(),
    onOpenFile: () => {},
  });
  if (!isSent) return null;
  // `sendMessage` returns before the host is called, because the files are planned first. Waiting
  // for a new entry makes sure that the request exists.
  await vi.waitFor(() => expect(turns.length).toBeGreaterThan(before));
  return turns.at(-1) ?? null;
}

function newSession(variant: "side" | "tab"): ChatSession {
  const session = new ChatSession({ variant, onMeta: () => {}, onOpenInTab: () => {} });
  session.project = { projectId: "p", projectDir: "/p" };
  return session;
}

const contents = (session: ChatSession): string[] => session.state.messages.map(({ content }) => content);

it("keeps each answer's words to itself, also when a stopped one ends late", async () => {
  const [tab, side] = [newSession("tab"), newSession("side")];
  const first = await startTurn(tab, "One");
  say("Half of");
  // The first chat still holds the lock, so the second gets a note in place of a turn and null
  // comes back.
  expect(await startTurn(side, "Two")).toBeNull();
  expect(contents(side)).toEqual([expect.stringContaining("Another chat is answering right now.")]);

  // Stopping releases the lock and shows the gathered piece at once, though the host has not yet
  // ended the first request.
  await tab.state.activity?.stop();
  const second = await startTurn(side, "Two");
  say("Whole");
  // The late end completes the first chat's message. It must not end the second chat's turn, which
  // holds the lock by now.
  first?.end({ error: "The answer was stopped." });
  await vi.waitFor(() => expect(contents(tab)[1]).toContain("stopped before it finished"));
  expect(contents(tab)[1]).toMatch(/^Half of\n\n/);
  expect(side.state.activity).not.toBeNull();
  second?.end({ text: "Whole answer" });
  await vi.waitFor(() => expect(side.state.activity).toBeNull());
  expect(contents(side).slice(1)).toEqual(["Two", "Whole answer"]);
  // Each turn has removed its own listener.
  expect(listeners.size).toBe(0);
});

it("sends what the model still knows, and the number of the turn in the whole conversation", async () => {
  const session = newSession("tab");
  session.append(
    { id: "1", role: "user", content: "Old" },
    { id: "2", role: "assistant", content: "Shown", rawContent: "Raw" },
    systemNote(CONTEXT_CLEARED_NOTE),
    { id: "3", role: "user", content: "Newer" },
    { id: "4", role: "assistant", content: "Shown", rawContent: "Raw" },
  );
  const turn = await startTurn(session, "Now", ["a.pdf", "b.pdf", "c.pdf"]);
  // Old, Newer and Now are three user messages. The count includes the one before the clearing,
  // though it is not sent.
  expect(turn?.request.turn).toBe(3);
  expect(turn?.request.messages.map(({ content }) => content)).toEqual(["Newer", "Raw", "Now"]);
  // Three files of 5 MB are more than one message carries: the last one travels as its text.
  expect(turn?.request.messages.at(-1)?.attachments?.map(({ path }) => path)).toEqual(["a.pdf", "b.pdf"]);
  // The third file's text travels in the system instruction.
  expect(turn?.request.systemInstruction).toContain("extracted");
  turn?.end({ error: "No key for this provider.", refusalReason: "provider-off" });
  await vi.waitFor(() => expect(session.state.activity).toBeNull());
  // No piece had arrived, so the refusal stands in the answer's own message, the last one.
  expect(session.state.messages.at(-1)?.refusal?.text).toBe("No key for this provider.");
});
