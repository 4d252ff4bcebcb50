/*
 * Holds two chats open in one window, one in a tab and one at the side, and checks that the side
 * is turned away while the tab's answer is still arriving. Replies are set before the first
 * question, the endless one first. Once the tab is stopped, the side's question goes through.
 */
import { expect } from "../support/workspace";
import { openChat, test } from "./conversation";

test("one panel answers at a time, and no text mixes", async ({ page, workspace, models }) => {
  // 12 characters times 10,000 make 120,000, so the answer is still coming when the second
  // question is sent. The formula stands first to be typeset before the end.
  models.reply(
    { text: `$$E = mc^2$$\n\n${"Never done. ".repeat(10_000)}`, pause: 10 },
    { text: "A short answer." },
  );
  await openChat(page, workspace, models);
  const side = page.getByRole("complementary", { name: "Assistant" });
  const tab = page.getByRole("tabpanel", { name: /Chat|first/ });

  await page.getByRole("button", { name: "New Workspace / Document" }).click();
  await page.getByRole("button", { name: /Quillmar chat/ }).click();
  await tab.getByRole("textbox", { name: "Message" }).fill("The first question");
  await tab.getByRole("button", { name: "Send" }).click();
  await expect(tab.getByRole("article", { name: "Assistant" })).toContainText("Never done.");
  await expect(tab.locator(".math-block .katex")).toBeVisible();

  const message = side.getByRole("textbox", { name: "Message" });
  await message.fill("The second question");
  await message.press("Enter");
  await expect(side.getByRole("article", { name: "Note" })).toContainText(
    "Another chat is answering right now.",
  );
  // The refused question stays in its field, so a bare Enter can send it again below.
  await expect(message).toHaveValue("The second question");

  await tab.getByRole("button", { name: "Stop generating" }).click();
  await expect(tab.getByRole("article", { name: "Assistant" })).toContainText("stopped before it finished");
  expect(models.requests[0]?.wasStopped).toBe(true);
  await message.press("Enter");
  await expect(side.getByRole("article", { name: "Assistant" })).toHaveText("A short answer.");
  await expect(tab.getByRole("article", { name: "Assistant" })).not.toContainText("short answer");
});
