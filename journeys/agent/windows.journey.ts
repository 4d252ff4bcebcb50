/*
 * Opens two windows on one project and checks that their chats stay apart. A chat held by one
 * window is refused to the other until the first window closes.
 */
import { expect } from "../support/workspace";
import { openAssistant, say, test } from "./assistant";

test("a second window has a conversation of its own, and writes over none", async ({
  page,
  context,
  workspace,
  models,
}) => {
  // This one reply is expected to answer the messages of both windows.
  models.reply({ text: "Hello." });
  await openAssistant(page, workspace);
  await say(page, "From the first");
  await expect(page.getByRole("article")).toHaveText(["From the first", "Hello."]);

  const other = await context.newPage();
  await other.goto(workspace.address);
  await other
    .getByRole("button", { name: /My research/ })
    .first()
    .click();
  await expect(other.getByRole("tree", { name: "Files" })).toBeVisible();
  await other.keyboard.press("Control+/");
  await say(other, "From the second");
  // The first window's messages must not show up here.
  await expect(other.getByRole("article")).toHaveText(["From the second", "Hello."]);
  await other.getByRole("button", { name: "History" }).click();
  await other.getByRole("button", { name: "From the first", exact: true }).click();
  await expect(other.getByText("That chat is open in another window.")).toBeVisible();

  // Closing the window gives its chat free, so the same two clicks now open it.
  await page.close();
  await other.getByRole("button", { name: "History" }).click();
  await other.getByRole("button", { name: "From the first", exact: true }).click();
  await expect(other.getByRole("article")).toHaveText(["From the first", "Hello."]);
});
