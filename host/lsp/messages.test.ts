/*
 * Cuts framed messages into pieces of fixed size and expects the same texts back in order.
 */
import { expect, test } from "vitest";
import { framed, MessageReader } from "./messages";

test.each([1, 3, 7, 1000])("messages come back whole from pieces of %i bytes", (size) => {
  // The first text has characters of several bytes, which small pieces cut in two.
  const sent = ['{"a":"π 😀"}', "{}", `"${"long ".repeat(50)}"`];
  const bytes = Buffer.from(sent.map(framed).join(""));
  const received: string[] = [];
  const reader = new MessageReader((json) => received.push(json));
  for (let at = 0; at < bytes.length; at += size) reader.add(bytes.subarray(at, at + size));
  expect(received).toEqual(sent);
});
