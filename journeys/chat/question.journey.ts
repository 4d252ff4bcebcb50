/*
 * Sends one question with a PDF, a picture and a mentioned script, then follows it both ways: into
 * the request the model received, and into the answer on the page. The reload at the end shows
 * that the answer comes back from what was stored, with its formula and check mark.
 */
import { textPage, writePdf } from "../support/pdf";
import { expect, reopenProject } from "../support/workspace";
import { openChat, test } from "./conversation";

/**
 * Used twice: decoded as the bytes of the file, and as it stands to be found in the request.
 */
const PIXEL =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";
/**
 * The thought must stay hidden and the formula be typeset and checked. The tag must appear as
 * text: as an element, its failing picture would change the page's title.
 */
const ANSWER = String.raw`<think>The user wants it short.</think>
The **energy $E$** of both parts adds up:

$$(a + b)^2 = a^2 + 2ab + b^2$$

<img src="x" onerror="document.title = 'taken'">`;

test("a question travels with its files, and its answer is typeset, checked and there after a reload", async ({
  page,
  workspace,
  models,
}) => {
  const paper = Buffer.from(writePdf([textPage(["Decay of a damped oscillator"])]));
  await workspace.write("literature/papers/decay.pdf", paper);
  await workspace.write("figure.png", Buffer.from(PIXEL, "base64"));
  await workspace.write("code/my fit.py", "print(1)");
  models.reply({ text: ANSWER });
  await openChat(page, workspace, models);
  for (const name of ["decay.pdf", "figure.png"]) {
    await page.getByRole("button", { name: "Attach", exact: true }).click();
    await page.getByRole("searchbox", { name: "Search files" }).fill(name);
    await page.getByRole("button", { name, exact: false }).click();
    await expect(page.getByRole("list", { name: "Attached files" })).toContainText(name);
  }

  const message = page.getByRole("textbox", { name: "Message" });
  await message.pressSequentially("Does @fit");
  await expect(page.getByRole("option", { name: "my fit.py" })).toBeVisible();
  // This Enter takes the offered file; the next one sends the question.
  await message.press("Enter");
  await message.pressSequentially("follow the paper?");
  await message.press("Enter");

  const answer = page.getByRole("article", { name: "Assistant" });
  await expect(answer.locator(".math-block .katex")).toBeVisible();
  await expect(answer.getByRole("note", { name: /^CHECKED —/ })).toHaveText("(T1.1)");
  await expect(answer).toContainText("<img src=");
  await expect(answer).not.toContainText("wants it short");
  expect(await page.title()).not.toBe("taken");

  const sent = models.requests[0]?.body ?? "";
  // The body is JSON, so the quotes around the path are escaped there. The outer quotes make it
  // the whole string.
  expect(sent).toContain(JSON.stringify('Does @"code/my fit.py" follow the paper?'));
  expect(sent).toContain(paper.toString("base64"));
  expect(sent).toContain(PIXEL);
  // The picture went with its question; the paper stays for the next one.
  await expect(page.getByRole("list", { name: "Attached files" })).toHaveText(/^decay\.pdf$/);

  // With a listener set, Playwright leaves each dialog to it, and an unanswered one would hold up
  // the reload.
  page.on("dialog", (dialog) => void dialog.accept());
  await page.reload();
  await reopenProject(page);
  await page.keyboard.press("Control+/");
  await expect(answer.getByRole("note", { name: /^CHECKED —/ })).toHaveText("(T1.1)");
  await expect(answer.locator(".math-block .katex")).toBeVisible();
  await expect(page.getByRole("article", { name: "You" })).toContainText("follow the paper?");
});
