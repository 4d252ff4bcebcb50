/*
 * Runs whole turns against a scripted model server and checks what the user is left with when a
 * provider, a file or the model itself misbehaves. A test queues replies first, then asks, then
 * compares the returned turn with the streamed text and the requests that the server recorded. The
 * last queued reply goes on answering once the others are used up, and several tests count on
 * that. Earlier messages are handed to a later question as its history, which shows whether a
 * failure harms the conversation after it.
 */
import { readFile, truncate, writeFile } from "node:fs/promises";
import { describe, expect, it } from "vitest";
import type { TurnMessage } from "../../../bridge/assistant";
import type { ModelReply } from "../../../journeys/support/models";
import { SERVICES, testHostForEach } from "../testHost";

const test = testHostForEach();
const call = (args: object | string) => ({ name: "read_file", args });

/**
 * `arrived` is the text that reached the user before the failure, and is left out where none did.
 * The rows for 401 and 400 repeat the key in the provider's text on purpose, so the check for a
 * leaked key has something to find; in the 400 row the sentence must show "…" in its place.
 */
const FAILURES: [what: string, reply: ModelReply, sentence: RegExp, arrived?: string][] = [
  ["a wrong key", { status: 401, text: "Bad key scripted-key" }, /refused the key\. Check it in Settings/],
  ["an unknown model", { status: 404, text: "no such model" }, /has no model "scripted-1"\. Choose another/],
  ["a rate limit", { status: 429, text: "slow down" }, /its limit is reached\. Wait a moment/],
  [
    "a question that is not taken",
    { status: 400, text: "no: scripted-key" },
    /not accept the question: no: …/,
  ],
  ["a cut connection", { text: "It is forty-t", cut: true }, /^The connection to .+ broke/, "It is forty-t"],
  ["a problem on the way", { text: "It is", problem: "Overloaded" }, /: Overloaded\.$/, "It is"],
  ["an endless loop of calls", { calls: [call({ path: "notes.md" })] }, /without coming to an answer/],
];

describe.each(SERVICES)("with %s", (provider, dialect) => {
  it.each(FAILURES)(
    "%s ends in a sentence, and the next question works",
    async (_, reply, sentence, arrived = "") => {
      await test.use(provider, dialect);
      // One reply is enough for the endless loop too: the same call comes back for every request
      // until the turn gives up.
      test.models.reply(reply);
      const { error } = await test.ask("What is it?");
      expect(error).toMatch(sentence);
      expect(error).not.toContain("scripted-key");
      // The log file need not exist when nothing was written, and a missing one counts as empty.
      expect(await readFile(test.page.home.log.file, "utf8").catch(() => "")).not.toContain("scripted-key");
      expect(test.streamed).toBe(arrived);
      // Bounds both the repeated attempts after a refusal and the rounds of the endless loop.
      expect(test.models.requests.length).toBeLessThan(10);

      test.models.reply({ text: "42" });
      // The failed turn becomes history in one of two forms: the part that arrived, such as "It is
      // forty-t", or the error sentence behind a warning sign when nothing did.
      const before: TurnMessage[] = [
        { role: "user", content: "What is it?" },
        { role: "assistant", content: arrived || `⚠️ ${error}` },
      ];
      expect((await test.ask("Again?", 2, before)).text).toBe("42");
    },
    15_000,
  );

  it("takes conversations in which somebody said nothing, and those that the assistant began", async () => {
    await test.use(provider, dialect);
    // The first question uses up two replies: a blank text with a call, then a lone line break
    // once the call is answered. The "42" stays queued for the second question.
    test.models.reply({ text: " ", calls: [call({ path: "notes.md" })] }, { text: "\n" }, { text: "42" });
    const { error, sdkHistory } = await test.ask("What is it?");
    expect(error).toContain("The model returned no answer.");
    // Covers the awkward cases at once: an assistant that begins, a stored history holding blank
    // texts, a note from the panel, and an answer without any content.
    const before: TurnMessage[] = [
      { role: "assistant", content: "Ask me." },
      { role: "user", content: "What is it?" },
      { role: "assistant", content: "", sdkHistory },
      { role: "system", content: "A note" },
      { role: "assistant", content: "" },
    ];
    expect(await test.ask("Again?", 2, before)).toMatchObject({ text: "42" });
  });
});

it("broken arguments are told to the model, also later", async () => {
  // The arguments stop in the middle of a string and cannot be parsed as JSON. The turn must go on
  // to a second request instead of failing.
  test.models.reply({ calls: [call('{"path": "no')] }, { text: "Sorry." });
  const { text, sdkHistory } = await test.ask("Read");
  expect(text).toBe("Sorry.");
  const before: TurnMessage[] = [
    { role: "user", content: "Read" },
    { role: "assistant", content: "Sorry.", sdkHistory },
  ];
  // The service changes between the turns, so the stored call has to be valid for a provider that
  // did not make it.
  await test.use("anthropic", "anthropic-messages");
  expect((await test.ask("Again", 2, before)).text).toBe("Sorry.");
  // Anthropic takes only an object as a tool's input, so the broken text goes back as an empty
  // one.
  expect(test.models.requests.at(-1)?.body).toContain('"input":{}');
});

it.each([
  "registry.ollama.ai/library/gemma3 does not support tools",
  '"auto" tool choice requires --enable-auto-tool-choice to be set',
])("a model without tools answers all the same: %s", async (text) => {
  test.models.reply({ status: 400, text }, { text: "Hello." });
  expect((await test.ask("Hi")).text).toBe("Hello.");
  // The name of a tool in the body shows that tools were offered. Exactly two requests are
  // allowed: one with tools, and the repeat without them.
  expect(test.models.requests.map(({ body }) => body.includes("read_file"))).toEqual([true, false]);
});

it("an answer of 2 MB arrives whole", async () => {
  // Each piece has 2,000 characters of words, so 1,000 pieces make about 2 MB. The number in front
  // lets a lost or misplaced piece show up in the comparison.
  const text = Array.from({ length: 1000 }, (_, index) => `${index} ${"word ".repeat(400)}\n`);
  test.models.reply({ text });
  expect((await test.ask("Everything")).text).toBe(text.join(""));
  expect(test.streamed).toBe(text.join(""));
});

it("a picture of 30 MB is named instead of sent", async () => {
  await writeFile(test.file("big.png"), "");
  // Stretches the empty file to 30 × 1,048,576 bytes without writing them from here; the file has
  // to exist before that.
  await truncate(test.file("big.png"), 30 << 20);
  const attachments = [{ path: test.file("big.png"), name: "big.png", mode: "inline" as const }];
  test.models.reply({ text: "Send a smaller one." });
  expect((await test.ask({ role: "user", content: "Look", attachments })).text).toBe("Send a smaller one.");
  expect(test.sent).toContain("big.png is too large to be sent");
  expect(test.sent.length).toBeLessThan(100_000);
});

it("a file travels once, however often it was attached", async () => {
  await writeFile(test.file("a.png"), "a picture");
  const attachments = [{ path: test.file("a.png"), name: "a.png", mode: "inline" as const }];
  const question: TurnMessage = { role: "user", content: "Look", attachments };
  // The same picture hangs on both earlier messages and on the new question.
  await test.ask(question, 3, [question, question]);
  // Splitting at the encoded picture gives two pieces only when it occurs exactly once.
  expect(test.sent.split(Buffer.from("a picture").toString("base64"))).toHaveLength(2);
});

it("a picture that the model refuses does not spoil the questions after it", async () => {
  await writeFile(test.file("a.png"), "no picture");
  const attachments = [{ path: test.file("a.png"), name: "a.png", mode: "inline" as const }];
  const question: TurnMessage = { role: "user", content: "Look", attachments };
  test.models.reply({ status: 400, text: "Could not process image" }, { text: "Hello." });
  expect((await test.ask(question)).error).toContain("Could not process image");
  // The refused picture is still attached in the history, yet its bytes must not be sent again, or
  // this question would carry it too.
  expect((await test.ask("Then without", 2, [question])).text).toBe("Hello.");
  expect(test.models.requests.at(-1)?.body).not.toContain(Buffer.from("no picture").toString("base64"));

  // The path stays the same and only the content changes, so a refusal must not bar the path for
  // good.
  await writeFile(test.file("a.png"), "a better picture");
  expect((await test.ask(question, 3)).text).toBe("Hello.");
  expect(test.sent).toContain(Buffer.from("a better picture").toString("base64"));
});
