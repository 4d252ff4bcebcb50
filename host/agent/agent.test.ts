/*
 * Plays whole turns against model replies that are scripted in advance, then looks at what was
 * streamed, what the requests carried and what the files hold. Replies have to be queued before
 * the question that uses them, one for each request a turn makes, so a turn with one round of
 * tools needs two. The first group runs for each service, since history and attachments take
 * another form in each; the later tests cover stopping, edits and refusals once.
 */
import { readFile, writeFile } from "node:fs/promises";
import { describe, expect, it, vi } from "vitest";
import type { TurnMessage } from "../../bridge/assistant";
import { textPage, writePdf } from "../../journeys/support/pdf";
import { SERVICES, testHostForEach } from "./testHost";

const test = testHostForEach();
const PIXEL =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

describe.each(SERVICES)("a turn with %s", (provider, dialect) => {
  it("streams, uses a tool and goes on from its history", async () => {
    await test.use(provider, dialect);
    test.models.reply(
      { text: "Let me look.", calls: [{ name: "read_file", args: { path: "notes.md" } }] },
      { text: "It says one and two." },
      { text: "Yes." },
    );
    const first = await test.ask("What do my notes say?");
    expect(first).toMatchObject({ text: "Let me look.\n\nIt says one and two." });
    expect(test.streamed).toBe(first.text);
    // The second request carries the tool's result. Its line break is escaped in the JSON body,
    // hence the doubled backslash here.
    expect(test.models.requests[1]?.body).toContain("one\\ntwo");

    const before: TurnMessage[] = [
      { role: "user", content: "What do my notes say?" },
      { role: "assistant", content: first.text ?? "", sdkHistory: first.sdkHistory },
      { role: "system", content: "A note" },
    ];
    expect(await test.ask("Sure?", 2, before)).toMatchObject({ text: "Yes." });
    // The visible answer never quotes the file with its line break, so this text can only have
    // come back through `sdkHistory`.
    expect(test.models.requests[2]?.body).toContain("one\\ntwo");
  });

  it("sends pictures as they are, and PDFs as the model can read them", async () => {
    await test.use(provider, dialect);
    await writeFile(test.file("a.png"), Buffer.from(PIXEL, "base64"));
    await writeFile(test.file("a.pdf"), writePdf([textPage(["Decay of an oscillator"])]));
    const attachments = ["a.png", "a.pdf"].map((name) => ({
      path: test.file(name),
      name,
      mode: "inline" as const,
    }));
    test.models.reply({ text: "I see." });
    expect(await test.ask({ role: "user", content: "Look", attachments })).toMatchObject({ text: "I see." });
    // The picture must arrive as the very base64 text it was written from, neither scaled nor
    // encoded anew.
    expect(test.sent).toContain(PIXEL);
    // For these two providers the words of the page have to turn up in the request.
    const asText = provider === "ollama" || provider === "deepseek";
    expect(test.sent).toContain(asText ? "Decay of an oscillator" : "JVBERi");
  });

  it("stops at once, closes the connection, and says nothing more", async () => {
    await test.use(provider, dialect);
    // Long and slow enough that the answer is still being written when the stop comes.
    test.models.reply({ text: Array.from({ length: 500 }, () => "more "), pause: 5 });
    const answer = test.ask("Talk");
    await vi.waitFor(() => expect(test.streamed.length).toBeGreaterThan(10));
    // A second question is turned away while the first runs, and must not disturb it.
    expect((await test.ask("Me too")).error).toContain("Another answer is still being written");
    await test.host.stopAiGeneration();
    // Counted right after the stop and compared once the connection is closed, so that a late
    // piece of text would show.
    const { length } = test.events;
    expect(await answer).toMatchObject({ error: "You stopped it." });
    await vi.waitFor(() => expect(test.models.requests[0]?.wasStopped).toBe(true));
    expect(test.events).toHaveLength(length);
  });
});

it("a turn ends with its window", async () => {
  test.models.reply({ text: Array.from({ length: 500 }, () => "more "), pause: 5 });
  const answer = test.ask("Talk");
  await vi.waitFor(() => expect(test.streamed).not.toBe(""));
  await test.leave();
  // Leaving the page has to stop the turn by itself; nobody calls `stopAiGeneration` here.
  await vi.waitFor(() => expect(test.models.requests[0]?.wasStopped).toBe(true));
  expect((await answer).text).toBeUndefined();
});

it("after a stop, the model knows what it had done", async () => {
  const call = { name: "read_file", args: { path: "notes.md" } };
  test.models.reply({ calls: [call] }, { text: ["I am ", "not ", "done"], pause: 50 }, { text: "Yes." });
  const answer = test.ask("Read");
  // Stops between the second and third piece, when the tool has already run and the text is half
  // written.
  await vi.waitFor(() => expect(test.streamed).toContain("not"));
  await test.host.stopAiGeneration();
  const { sdkHistory } = await answer;
  const before: TurnMessage[] = [
    { role: "user", content: "Read" },
    { role: "assistant", content: test.streamed, sdkHistory },
  ];
  await test.ask("Go on", 2, before);
  // Both must reach the model in this order: first what the tool read, then the unfinished
  // sentence.
  expect(test.models.requests.at(-1)?.body).toMatch(/one\\ntwo.*I am not/);
});

it("edits of one file in one step all count, and ask once", async () => {
  const edit = (find: string, replace: string) => ({
    name: "edit_file",
    args: { path: "notes.md", find, replace },
  });
  test.models.reply({ calls: [edit("one", "1"), edit("two\n", "2\n")] }, { text: "Done." });
  await writeFile(test.file("notes.md"), "one\r\ntwo\r\n");
  await test.ask("Edit");
  // The second edit has to build on the first, or "1" would be lost again. Its "\n" also has to
  // match the file's "\r\n", which the result keeps.
  expect(await readFile(test.file("notes.md"), "utf8")).toBe("1\r\n2\r\n");
  // The one question shows the first edit only; the second goes through on the same permission.
  expect(test.prompts).toEqual(["Change the file notes.md?\n\n− one\n+ 1"]);
});

it("an edit keeps what the user wrote before allowing it", async () => {
  const args = { path: "notes.md", find: "one", replace: "1" };
  test.models.reply({ calls: [{ name: "edit_file", args }] }, { text: "Done." });
  // Changes the file while the question is open. An edit worked out beforehand and written as a
  // whole would lose "three".
  test.beforeDecision = () => writeFile(test.file("notes.md"), "one\ntwo\nthree\n");
  await test.ask("Edit");
  expect(await readFile(test.file("notes.md"), "utf8")).toBe("1\ntwo\nthree\n");
});

it("a refusal changes nothing", async () => {
  test.decision = "rejected";
  const args = { path: "notes.md", content: "" };
  const program = { code: 'open("notes.md", "w")', purpose: "Empties it" };
  test.models.reply(
    {
      calls: [
        { name: "write_file", args },
        { name: "run_python", args: program },
      ],
    },
    { text: "All right." },
  );
  expect((await test.ask("Empty it")).text).toBe("All right.");
  expect(await readFile(test.file("notes.md"), "utf8")).toBe("one\ntwo\n");
  // One for each of the two calls: a refusal goes back to the model as a result, and the turn goes
  // on to its next reply.
  expect(test.sent.match(/The user did not allow this/g)).toHaveLength(2);
});
