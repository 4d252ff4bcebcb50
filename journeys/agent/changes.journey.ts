/*
 * Sends a scripted edit of notes.md through the permission prompt, once allowed and once skipped,
 * and compares the file on the disk before and after the decision. The model's answers are queued
 * with models.reply before the message that uses them up.
 */
import { expect } from "../support/workspace";
import { openAssistant, say, test } from "./assistant";

const edit = { name: "edit_file", args: { path: "notes.md", find: "cold", replace: "warm" } };

test("a change is allowed, found on the disk and taken back, beside the user's own edit", async ({
  page,
  workspace,
  models,
}) => {
  await workspace.write("notes.md", "The lake is cold.\n");
  await openAssistant(page, workspace);
  await expect(page.getByRole("button", { name: "Ask first" })).toBeVisible();
  const answers = page.getByRole("article", { name: "Assistant" });
  // The first reply serves the greeting. The other two serve one turn: the model is asked again
  // once the edit has been decided.
  models.reply({ text: "Hello." }, { calls: [edit] }, { text: "It is warm now." });
  await say(page, "Hello");
  await expect(answers).toHaveText("Hello.");

  await say(page, "Make the lake warm");
  await expect(page.getByRole("alert")).toContainText("Change the file notes.md?− cold + warm");
  // The question is on the screen but unanswered, so nothing may be written yet.
  expect(await workspace.read("notes.md")).toBe("The lake is cold.\n");
  await page.getByRole("button", { name: "Allow" }).click();
  await expect(answers.last()).toContainText("It is warm now.");
  expect(await workspace.read("notes.md")).toBe("The lake is warm.\n");
  // This edit comes after the assistant's, so the rewind meets a text that the assistant did not
  // write and has to keep it under another name.
  await workspace.write("notes.md", "The lake is warm. I swam.\n");

  const question = page.getByRole("article", { name: "You" }).last();
  await question.hover();
  await question.getByRole("button", { name: /Rewind/ }).click();
  const dialog = page.getByRole("dialog", { name: "Rewind to here?" });
  await expect(dialog).toContainText("1 file will be restored");
  await expect(dialog.getByRole("listitem")).toHaveText("changednotes.md");
  await dialog.getByRole("button", { name: "Rewind chat and files" }).click();

  await expect(dialog).toBeHidden();
  await expect(page.getByRole("textbox", { name: "Message" })).toHaveValue("Make the lake warm");
  // The rewound question has left the chat for the message field, and the first exchange stays.
  await expect(page.getByRole("article")).toHaveText(["Hello", "Hello."]);
  expect(await workspace.read("notes.md")).toBe("The lake is cold.\n");
  expect(await workspace.read("notes (your edits).md")).toBe("The lake is warm. I swam.\n");
});

test("a change that is refused is not made, and the assistant goes on", async ({
  page,
  workspace,
  models,
}) => {
  await workspace.write("notes.md", "The lake is cold.\n");
  await openAssistant(page, workspace);
  models.reply({ calls: [edit] }, { text: "Then it stays cold." });
  await say(page, "Make the lake warm");
  await page.getByRole("button", { name: "Skip" }).click();
  await expect(page.getByRole("article", { name: "Assistant" })).toHaveText("Then it stays cold.");
  expect(await workspace.read("notes.md")).toBe("The lake is cold.\n");
  // The refusal reaches the model in its next request, which is what its second reply answers.
  expect(models.requests.at(-1)?.body).toContain("The user did not allow this.");
});
