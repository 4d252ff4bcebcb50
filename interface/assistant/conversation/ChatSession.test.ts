/*
 * Runs sessions against storage kept in a map, and checks both what is stored and what each
 * panel's state shows. Every opened session is a panel of its own, so a side and a tab session in
 * one test compete for conversations as two real panels do. Timers are faked, so a test decides
 * when the delayed saves come due.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ChatSession } from "./ChatSession";
import { systemNote, type ChatMessage } from "./messages";

const stored = new Map<string, unknown>();
/**
 * Keys whose loading throws, unlike a key that was never stored, which loads as null.
 */
const unreadable = new Set<string>();
const project = { projectId: "p", projectDir: "/p" };

beforeEach(() => {
  vi.useFakeTimers();
  stored.clear();
  unreadable.clear();
  globalThis.desktopBridge = {
    loadAppData: async (key) => {
      if (unreadable.has(key)) throw new Error("The record is damaged.");
      return stored.get(key) ?? null;
    },
    // Stores a copy, so that later changes to the session's objects cannot alter what counts as
    // saved.
    saveAppData: async (key, value) => Boolean(stored.set(key, structuredClone(value))),
  };
});
afterEach(() => vi.useRealTimers());

async function openSession(chatId?: string, variant: "side" | "tab" = "side"): Promise<ChatSession> {
  const session = new ChatSession({ variant, onMeta: () => {}, onOpenInTab: () => {} });
  // Joined before opening, so that the panel can already be asked to release a conversation when
  // it claims one.
  session.join();
  await session.open(project, chatId);
  return session;
}

function question(content: string): ChatMessage {
  return { id: content, role: "user", content };
}

async function settle(): Promise<void> {
  // Longer than the session's save delay of 1500 ms; the async form also lets promises run on
  // between timers.
  await vi.advanceTimersByTimeAsync(2000);
}

it("stores a conversation and finds it again by its first question", async () => {
  const session = await openSession();
  session.append(question("Derive the dispersion relation for a two-stream plasma instability"));
  session.append({ id: "a", role: "assistant", content: "..." });
  await settle();
  // Joining returns the function that leaves, which is called at once. The panel then gives up its
  // claim, and the next session can find the conversation free.
  session.join()();
  await settle();
  const again = await openSession();
  expect(again.state.sessions[0]?.title).toBe("Derive the dispersion relation for...");
  expect(again.state.messages.map((message) => message.role)).toEqual(["user"]);
});

it("does not bring a deleted conversation back with a save that still waited", async () => {
  const session = await openSession("gone", "tab");
  // Starts a save and an update of the list without waiting for either, so the removal begins
  // while they may still be under way.
  session.append(question("Forget me"));
  await session.remove("gone");
  await settle();
  // Erasing leaves an empty array under the key, whereas a save that came through late would leave
  // an object with messages.
  expect(stored.get("chatHistory_p_gone")).toEqual([]);
  expect(stored.get("chatHistory_index_p")).not.toContainEqual(expect.objectContaining({ id: "gone" }));
  expect(session.state.messages).toEqual([]);
});

it("deletes a conversation from the panel that shows it, and saves one before another project opens", async () => {
  const side = await openSession();
  const tab = await openSession("shown", "tab");
  tab.append(question("Shown in a tab"));
  // The tab holds this conversation, so it is asked to release it first: it saves, moves on to an
  // empty one, and only then is the transcript erased.
  await side.remove("shown");
  await settle();
  expect(stored.get("chatHistory_p_shown")).toEqual([]);
  expect(tab.state.messages).toEqual([]);

  side.append(question("Just written"));
  const { chatId } = side.state;
  // Not settled before this on purpose: opening must itself finish the save under the old project
  // before it takes the new one.
  await side.open({ projectId: "q", projectDir: "/q" });
  expect(stored.get(`chatHistory_p_${chatId}`)).toMatchObject({ messages: [{ content: "Just written" }] });
  expect(side.state).toMatchObject({ chatId: "default-q", messages: [] });
});

it("stays in a conversation when the next one cannot be read", async () => {
  const session = await openSession("kept", "tab");
  session.append(question("Here"));
  // The transcript is loaded before anything is shown, so a failure leaves the current
  // conversation as it was.
  unreadable.add("chatHistory_p_broken");
  await session.switchTo("broken");
  expect(session.state).toMatchObject({ chatId: "kept", messages: [{ content: "Here" }] });
  expect(session.state.notice).toContain("could not be opened");
});

it("writes nothing over a list of conversations that cannot be read", async () => {
  const list = [{ id: "old", title: "Years of notes", timestamp: 1 }];
  stored.set("chatHistory_index_p", list);
  unreadable.add("chatHistory_index_p");
  const session = await openSession();
  // After the failed load the session goes on under a new id. Listing that conversation must fail
  // too, rather than start from an empty list and replace the old one.
  session.append(question("New"));
  await settle();
  expect(stored.get("chatHistory_index_p")).toEqual(list);
});

it("gives a conversation up to another panel once it is saved, but not while it answers", async () => {
  const side = await openSession();
  const { chatId } = side.state;
  side.append(question("Moves"));
  const tab = await openSession("other", "tab");
  // While an activity is set, the side panel refuses to put its conversation away, so the release
  // is denied.
  side.store.setState({ activity: { stop: async () => {}, over: Promise.resolve() } });
  await tab.switchTo(chatId);
  // The refusal is appended as a note to the conversation of the panel that asked.
  expect(tab.state.messages.at(-1)?.content).toMatch(/answering in the side panel/);
  side.store.setState({ activity: null });
  await tab.switchTo(chatId);
  expect(tab.state).toMatchObject({ chatId, messages: [{ content: "Moves" }] });
  expect(side.state.messages).toEqual([]);
});

it("cuts a conversation on the disk as well, down to nothing", async () => {
  const session = await openSession("cut", "tab");
  session.append(question("First"), systemNote("Note"));
  await settle();
  // Index 0 keeps nothing. The cut waits for its own save, so no settling is needed before the
  // check.
  await session.cutBefore(0);
  expect(stored.get("chatHistory_p_cut")).toMatchObject({ messages: [] });
});
