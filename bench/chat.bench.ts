/*
 * Measures the chat panel: how much processor time a streamed answer costs, how long drawing the
 * finished answer takes, and how a conversation of 500 messages opens and takes typing. Streaming
 * is held against drawing the same answer from the history, and drawing against typesetting its
 * formulas alone. The rounds depend on their order, since the conversation that is picked from the
 * history is the one the stream before it left there. A fresh start between them reloads the page,
 * so that nothing already typeset makes the next figure smaller.
 */
import { expect, type Page } from "@playwright/test";
import { openProject, test } from "../journeys/support/workspace";
import { longestHold, median, report } from "./support/figures";
import { longAnswer } from "./support/longAnswer";
import { answerWith } from "./support/scriptedAnswers";

// The typesetter is put into the page to be measured alone.
test.use({ bypassCSP: true, actionTimeout: 15_000, viewport: { width: 1440, height: 900 } });

const PIECES = 2000;
const answer = longAnswer();

async function openChat(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Quillmar assistant" }).click();
  await expect(page.getByRole("textbox", { name: "Message" })).toBeVisible();
}

/** A page that has typeset nothing yet, with an empty conversation. */
async function startAnew(page: Page): Promise<void> {
  await page.waitForTimeout(2000);
  // The panel opens with the first of the list, which must not be the answer that is measured.
  await page.evaluate(async () => {
    const bridge = globalThis.desktopBridge;
    const index = `chatHistory_index_${(await bridge?.getProjects?.())?.[0]?.id}`;
    const list = ((await bridge?.loadAppData?.(index)) ?? []) as { id: string }[];
    const empty = { id: "empty", title: "New Chat", timestamp: 1 };
    // Filtering out the earlier entry keeps one "empty" in the list however often this runs. The
    // other conversations stay, in their order, and can still be picked.
    await bridge?.saveAppData?.(index, [empty, ...list.filter(({ id }) => id !== empty.id)]);
  });
  // The reload drops what the page's scripts held in memory and makes it read the list that was
  // just stored.
  await page.reload();
  await page.getByRole("region", { name: "Open now" }).getByRole("button", { name: "My research" }).click();
  await openChat(page);
  await page.getByRole("button", { name: "New Chat" }).click();
}

/** Typesets the answer's formulas and puts them into the page, with nothing around them. */
async function typesetAlone(page: Page): Promise<void> {
  await page.addScriptTag({ path: "node_modules/katex/dist/katex.min.js" });
  await page.addStyleTag({ path: "node_modules/katex/dist/katex.min.css" });
  await page.evaluate(async (formulas) => {
    const { katex } = globalThis as unknown as {
      katex: { renderToString(tex: string, options: object): string };
    };
    const place = document.createElement("div");
    place.style.cssText = "position: fixed; inset: 0; overflow: auto; background: white";
    place.innerHTML = formulas
      .map(({ tex, isDisplay }) => `<p>${katex.renderToString(tex, { displayMode: isDisplay })}</p>`)
      .join("");
    document.body.append(place);
    // The wait lets layout and painting fall within the measured span. Waiting itself adds next to
    // nothing, since busyTime counts work and not the clock.
    await new Promise((resolve) => setTimeout(resolve, 500));
  }, answer.formulas);
}

/**
 * The processor's time in ms that the work took of the page, which other programs hardly change. Nothing else
 * may ask the page anything meanwhile.
 */
async function busyTime(page: Page, work: () => Promise<unknown>): Promise<number> {
  const devtools = await page.context().newCDPSession(page);
  // With threadTicks the durations count the time the thread really ran, not the time that passed.
  await devtools.send("Performance.enable", { timeDomain: "threadTicks" });
  const read = async (): Promise<number> => {
    const { metrics } = await devtools.send("Performance.getMetrics");
    // TaskDuration is a running total in seconds, so one reading means nothing alone. From 1.2 to
    // 1.5 the work took 300 ms.
    return (metrics.find((metric) => metric.name === "TaskDuration")?.value ?? 0) * 1000;
  };
  const before = await read();
  await work();
  const after = await read();
  await devtools.detach();
  return after - before;
}

/** Sends a question and waits, inside the page, until its answer has ended and is drawn. */
async function ask(page: Page): Promise<void> {
  await page.getByRole("textbox", { name: "Message" }).fill("Explain everything");
  // The whole wait is a single call into the page. Asking for the button from the test would add
  // work to the very figure that busyTime takes.
  await page.evaluate(async () => {
    const button = (name: string) => document.querySelector<HTMLElement>(`button[aria-label="${name}"]`);
    const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
    button("Send")?.click();
    // Pauses before the first look, because the stop button needs a moment to appear after
    // sending. A check made at once could take the answer for finished.
    do await pause(200);
    while (button("Stop generating"));
    await pause(500);
  });
}

/** Opens a conversation from the list and waits until its end is on the screen. */
async function pick(page: Page, title: string, end: string): Promise<number> {
  await page.getByRole("button", { name: "History" }).click();
  // Several rounds leave several conversations with the same title, so the first match is taken.
  const row = page.getByRole("button", { name: title, exact: true }).first();
  return row.evaluate(async (element, end) => {
    const start = performance.now();
    (element as HTMLElement).click();
    const isThere = (): boolean => {
      const last = [...document.querySelectorAll("article")].at(-1);
      const list = last?.closest<HTMLElement>(".overflow-y-auto");
      if (!list || !last?.textContent.includes(end)) return false;
      // Less than two pixels from the end counts as the end, as scroll positions can be fractions.
      // With a height of 5000, a view of 700 and a position of 4299, one pixel is left and the
      // wait is over.
      return list.scrollHeight - list.scrollTop - list.clientHeight < 2;
    };
    while (!isThere()) await new Promise((resolve) => requestAnimationFrame(resolve));
    const time = performance.now() - start;
    // The time is already taken, so this pause does not lengthen it. It keeps work that follows
    // the opening inside the span of a surrounding busyTime.
    await new Promise((resolve) => setTimeout(resolve, 500));
    return time;
  }, end);
}

test("an answer of 100 kB in 2,000 pieces", async ({ page, workspace }) => {
  await answerWith(page, answer.text, PIECES);
  await openProject(page, workspace);
  await openChat(page);
  // This stream also puts the first "Explain everything" into the history.
  const hold = await longestHold(page, () => ask(page));

  // Others use the machine too: of three rounds the quickest counts, for each side.
  const streams: number[] = [];
  const drawings: number[] = [];
  for (let round = 0; round < 3; round += 1) {
    await startAnew(page);
    streams.push(await busyTime(page, () => ask(page)));
    await startAnew(page);
    // Picks the answer that was streamed just before, after a reload, so it is drawn whole and
    // from storage.
    drawings.push(await busyTime(page, () => pick(page, "Explain everything", "Section 50")));
  }
  const streaming = Math.min(...streams);
  const rendering = Math.min(...drawings);
  await startAnew(page);
  const typesetting = await busyTime(page, () => typesetAlone(page));

  report("Streaming an answer", streaming, { baseline: rendering, limit: 2 * rendering });
  report("Longest hold while it streams", hold, { limit: 50 });
  report("Drawing the finished answer", rendering, { baseline: typesetting, limit: 2 * typesetting });
});

test("a conversation of 500 messages", async ({ page, workspace }) => {
  await openProject(page, workspace);
  await openChat(page);
  // Taken in a conversation without messages, as the baseline for typing below 500 of them.
  const shortTyping = await typingTime(page);
  // Cuts a different piece for each answer, starting below 90,000. Message 499 starts at 165,169 -
  // 90,000 = 75,169 and is 1,999 characters long, if the text reaches that far.
  const part = (number: number): string => answer.text.slice((number * 331) % 90_000).slice(0, 1500 + number);
  const messages = Array.from({ length: 500 }, (_, number) =>
    number % 2 === 0
      ? { id: `${number}`, role: "user", content: `Question ${number}` }
      : {
          id: `${number}`,
          role: "assistant",
          content: `## Answer ${number}\n${part(number)}\n\nEnd ${number}`,
        },
  );
  await page.evaluate(async (messages) => {
    const bridge = globalThis.desktopBridge;
    const projectId = (await bridge?.getProjects?.())?.[0]?.id;
    // The end of this key must be the id in the list below, "long", for the entry to lead to these
    // messages.
    await bridge?.saveAppData?.(`chatHistory_${projectId}_long`, { messages });
    await bridge?.saveAppData?.(`chatHistory_index_${projectId}`, [
      { id: "new", title: "New Chat", timestamp: 1 },
      { id: "long", title: "A long one", timestamp: 1 },
    ]);
  }, messages);
  // Puts an empty conversation before the two and reloads, so the long one is not open before it
  // is picked.
  await startAnew(page);
  // Message 499 is the last and, being odd, an answer, so "End 499" is the last text of the
  // conversation.
  report("Opening 500 messages at their end", await pick(page, "A long one", "End 499"), { limit: 500 });
  report("A letter typed below 500 messages", await typingTime(page), { baseline: shortTyping });
});

/** From a letter until the page has worked out what follows from it. */
async function typingTime(page: Page): Promise<number> {
  const field = page.getByRole("textbox", { name: "Message" });
  await field.fill("");
  await field.evaluate((element) => {
    const times: number[] = [];
    Object.assign(globalThis, { times });
    // The event comes before the letter is put in. The timer runs after the page's handlers, and
    // reading a size then forces the layout, so both are in the time. A second call on the same
    // document would add a second listener; the reload between the two calls prevents that.
    element.addEventListener("beforeinput", () => {
      const start = performance.now();
      setTimeout(() => {
        document.body.getBoundingClientRect();
        times.push(performance.now() - start);
      });
    });
  });
  // The delay gives each letter's timer room to run before the next letter arrives.
  await field.pressSequentially("a question of some length", { delay: 30 });
  return median(await page.evaluate(() => (globalThis as unknown as { times: number[] }).times));
}
