/*
 * Runs assistEditor against a scripted model server and a temporary home. The setup stores the
 * server's configuration in that home. Each row of the table then queues one reply, asks for help
 * with the same small file, and compares the answer and the request that arrived. A last test
 * counts requests, to show that a file in the private folder causes none.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import type { EditorAssistRequest } from "../../../bridge/assistant";
import { startModels, type ModelServer } from "../../../journeys/support/models";
import type { Page } from "../../family";
import { openHome } from "../../home";
import { saveConfig } from "../config";
import { assistEditor } from "./assist";

let models: ModelServer;
let page: Page;
beforeAll(async () => {
  models = await startModels();
  const home = await openHome(await mkdtemp(path.join(tmpdir(), "quillmar-home-")));
  await saveConfig(home, models.config());
  page = {
    id: "page",
    home,
    project: { id: "p", folder: "/project" },
    emit: () => undefined,
    waiting: () => 0,
    onLeave: () => undefined,
  };
});
afterAll(async () => {
  await models.stop();
  await rm(page.home.folder, { recursive: true, maxRetries: 5 });
});

/**
 * The second line ends in \r\n on purpose: the first fix expects it to come back as \n.
 */
const CODE = "a = 1\nb = 2\r\nprint(a + c)\n";
/**
 * Both arguments must bring their own final \n, because the parser looks for the ======= and
 * REPLACE marks at the start of a line.
 */
const change = (find: string, replace: string): string =>
  `<<<<<<< FIND\n${find}=======\n${replace}>>>>>>> REPLACE\n`;
const NOT_FITTING = "The model's changes did not fit the file. Nothing was changed.";

// Rows are compared with toMatchObject, so a row names the fields it cares about and may leave out
// others, such as note or modelName.
it.each<[EditorAssistRequest["task"], string, object]>([
  [
    "fix",
    `NOTE: c is not defined.\n${change("print(a + c)  \n", "print(a + b)\n")}`,
    { success: true, text: "a = 1\nb = 2\nprint(a + b)\n", note: "c is not defined.", unchanged: false },
  ],
  ["fix", change("b = 2\n", ""), { text: "a = 1\nprint(a + c)\n" }],
  ["fix", "NOTE: It is right as it is.", { success: true, unchanged: true }],
  ["fix", change("c = 3\n", "c = 4\n"), { success: false, error: NOT_FITTING }],
  ["fix", "```python\na = 2\n```", { success: false, error: NOT_FITTING }],
  ["edit", "```python\n  b = 3\n```", { success: true, text: "  b = 3", modelName: "openai/scripted-1" }],
  ["generate", "for x in y:\n    pass", { success: true, text: "for x in y:\n    pass" }],
  ["explain", "It adds:\n```\na + c\n```", { success: true, text: "It adds:\n```\na + c\n```" }],
  ["explain", " ", { success: false, error: "The model returned nothing." }],
])("%s answers to %j", async (task, reply, answer) => {
  models.reply({ text: reply });
  const request = { task, pane: "code" as const, fileName: "a.py", code: CODE, instruction: "Do it" };
  expect(await assistEditor(page, request)).toMatchObject(answer);
  expect(models.requests.at(-1)?.body).toContain("print(a + c)");
});

it("a private file stays here", async () => {
  // The server is shared with the tests above, so the count is taken first and compared, not
  // expected to be 0.
  const before = models.requests.length;
  const request = {
    task: "explain" as const,
    pane: "code" as const,
    filePath: "/project/private/a.py",
    code: "x",
  };
  expect(await assistEditor(page, request)).toMatchObject({ success: false });
  expect(models.requests).toHaveLength(before);
});
