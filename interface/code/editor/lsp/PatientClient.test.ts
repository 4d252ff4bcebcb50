/*
 * Drives a PatientClient through a fake connection that records what is sent and lets the test
 * play the server.
 */
import { afterEach, expect, test, vi } from "vitest";
import { PatientClient } from "./PatientClient";

afterEach(() => void vi.useRealTimers());

test("a server hears of a resting pointer once, and not while the user types", async () => {
  // The typing pause is measured with `Date`, so that alone is faked.
  vi.useFakeTimers({ toFake: ["Date"] });
  const asked: { id: number; method: string }[] = [];
  const client = new PatientClient({});
  let answer = (_json: string): void => undefined;
  client.connect({
    send: (json) => void asked.push(JSON.parse(json) as (typeof asked)[number]),
    subscribe: (handler) => (answer = handler),
    unsubscribe: () => undefined,
  });
  answer(JSON.stringify({ jsonrpc: "2.0", id: asked[0]!.id, result: { capabilities: {} } }));
  await client.initializing;
  const hover = () => client.request("textDocument/hover", { position: { line: 1, character: 2 } });
  const hovers = () => asked.filter(({ method }) => method === "textDocument/hover");

  // No time passes after this change, so the first hover falls within the 400 ms and gets null
  // without a request. 500 ms later the next two are let through, and share one request because
  // their parameters are equal.
  client.noteChange();
  expect(await hover()).toBeNull();
  vi.advanceTimersByTime(500);
  const both = [hover(), hover()];
  await vi.waitFor(() => expect(hovers()).toHaveLength(1));
  answer(JSON.stringify({ jsonrpc: "2.0", id: hovers()[0]!.id, result: "a name" }));
  expect(await Promise.all(both)).toEqual(["a name", "a name"]);
});
