/*
 * Checks that a turn's messages survive being stored as JSON and read back, and that histories
 * unfit to send give null.
 */
import type { AssistantModelMessage, ToolModelMessage } from "ai";
import { expect, it } from "vitest";
import { fromHistory, toHistory } from "./history";

/**
 * Reasoning without provider options is dropped by `toHistory`, so the round trip needs this.
 */
const signed = { anthropic: { signature: "s" } };
/**
 * The call's id has nine letters and digits already; any other form would come back as a digest
 * and differ.
 */
const messages: (AssistantModelMessage | ToolModelMessage)[] = [
  {
    role: "assistant",
    content: [
      { type: "reasoning", text: "Hm", providerOptions: signed },
      { type: "text", text: "I look." },
      {
        type: "tool-call",
        toolCallId: "call00001",
        toolName: "run_python",
        input: { code: "x" },
        providerOptions: signed,
      },
    ],
  },
  {
    role: "tool",
    content: [
      {
        type: "tool-result",
        toolCallId: "call00001",
        toolName: "run_python",
        output: { type: "text", value: "It ran." },
      },
    ],
  },
  { role: "assistant", content: [{ type: "text", text: "Yes." }] },
];

it("comes back as it was, with the files that a call changed", () => {
  const history = toHistory(messages, new Map([["call00001", ["a.csv"]]]));
  expect(JSON.stringify(history)).toContain('"files_touched":["a.csv"]');
  // The touched files are for the page and do not return in the messages.
  expect(fromHistory(JSON.parse(JSON.stringify(history)) as unknown[])).toEqual(messages);
});

it.each([
  ["nothing", undefined],
  ["another form", [{ role: "assistant", content: "Yes." }]],
  ["a call without its answer", toHistory(messages.slice(0, 1), new Map())],
])("%s is no history to send", (_, stored) => expect(fromHistory(stored)).toBeNull());
