import { expect, openProject, test } from "../support/workspace";
import { playAssistant } from "./assistant";

test("one panel answers at a time, and no text mixes", async ({ page, workspace }) => {
  await playAssistant(page, [{ text: "Never done. ", endless: true }, { text: "A short answer." }]);
  await openProject(page, workspace);
  const side = page.getByRole("complementary", { name: "Assistant" });
  const tab = page.getByRole("tabpanel", { name: /Chat|first/ });

  await page.getByRole("button", { name: "New Workspace / Document" }).click();
  await page.getByRole("button", { name: /Quillmar chat/ }).click();
  await tab.getByRole("textbox", { name: "Message" }).fill("The first question");
  await tab.getByRole("button", { name: "Send" }).click();
  await expect(tab.getByRole("article", { name: "Assistant" })).toContainText("Never done.");

  await page.keyboard.press("Control+/");
  const message = side.getByRole("textbox", { name: "Message" });
  await message.fill("The second question");
  await message.press("Enter");
  await expect(side.getByRole("article", { name: "Note" })).toContainText(
    "Another chat is answering right now.",
  );
  await expect(message).toHaveValue("The second question");

  await tab.getByRole("button", { name: "Stop generating" }).click();
  await expect(tab.getByRole("article", { name: "Assistant" })).toContainText("stopped before it finished");
  await message.press("Enter");
  await expect(side.getByRole("article", { name: "Assistant" })).toHaveText("A short answer.");
  await expect(tab.getByRole("article", { name: "Assistant" })).not.toContainText("short answer");
});
