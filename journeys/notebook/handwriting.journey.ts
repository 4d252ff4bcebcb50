import type { Locator, Page } from "@playwright/test";
import type { CanvasObject } from "../../bridge/notebooks";
import { startModels } from "../support/models";
import { expect, test } from "../support/workspace";
import { object, openNotebook, Pen, readNotebook } from "../canvas/notebook";

function wave(id: string, y: number): CanvasObject {
  // Thirty points, 6 apart, from x 120 to 294, swinging between about 2 and 18 in height, so they
  // stay inside the box of 300 by 20.
  const points = Array.from({ length: 30 }, (_, at) => [120 + at * 6, 10 + 8 * Math.sin(at / 3)]);
  return object(
    id,
    "sketch",
    { x: 0, y, width: 300, height: 20 },
    { points, color: "#1c2536", strokeWidth: 2 },
  );
}

/**
 * On the page the strokes cover y 60 to 80 and 100 to 120. The lasso's loop and the "2 Selected"
 * checks count on these two.
 */
const INK = [wave("one", 60), wave("two", 100)];

test("handwriting becomes a figure and comes back where the figure was moved to", async ({
  page,
  workspace,
}) => {
  await circleInk(page, await openNotebook(page, workspace, { objects: INK }));
  await page.getByRole("button", { name: "Keep as figure" }).click();
  const figure = page.getByRole("img", { name: "Canvas Image" });
  const before = await figure.boundingBox();
  await drag(page, page.getByText("Move", { exact: true }), 90, 60);
  // Waits until the figure has moved the full 90 to the right, so that going back to ink starts
  // from its new place.
  await expect.poll(async () => (await figure.boundingBox())?.x).toBe((before?.x ?? 0) + 90);

  await page.getByRole("button", { name: "Back to ink" }).click();
  await expect(figure).toHaveCount(0);
  await expect
    .poll(async () =>
      (await readNotebook(workspace)).objects.map(({ type, y, content }) => [type, y, content.points]),
    )
    .toEqual(
      INK.map(({ y, content }) => ["sketch", y + 60, moved(content.points as [number, number][], 90)]),
    );
});

test("handwriting becomes text and a drawing, and comes back as it was", async ({ page, workspace }) => {
  // One reply for each conversion, in the order in which the test asks. The CORRECTED line after
  // the drawing must reach the user as a message.
  const models = await startModels(
    { text: "# Heat flows\n$$q = -k \\nabla T$$" },
    {
      text: `<svg viewBox="0 0 200 100"><path d="M10 90 L190 10" stroke="black"/></svg>
CORRECTED: The arrow ends at B.`,
    },
  );
  const paper = await openNotebook(page, workspace, { objects: INK });
  // Has to come before the conversion, which would otherwise find no model to ask.
  await page.evaluate(
    (config) => globalThis.desktopBridge?.saveAIConfig?.(config),
    models.config("anthropic-messages"),
  );
  await circleInk(page, paper);
  await page.getByRole("button", { name: "Convert to Markdown" }).click();
  await expect(page.getByText("Converted to Markdown (Claude). Tap to edit.")).toBeVisible();
  await expect(paper.getByText("Heat flows")).toBeVisible();
  await expect(paper.locator(".katex-display")).toBeVisible();
  // Two strokes have become one text block, also in the file.
  await expect.poll(async () => (await readNotebook(workspace)).objects.length).toBe(1);

  await page.getByRole("button", { name: "Back to ink" }).click();
  // The strokes come back selected, so the next conversion needs no new lasso.
  await expect(page.getByText("2 Selected")).toBeVisible();
  await page.getByRole("button", { name: "Convert to SVG" }).click();
  await expect(page.getByText(/with corrections: The arrow ends at B\./)).toBeVisible();
  await expect(paper.getByRole("img", { name: "Canvas Image" })).toBeVisible();

  await page.getByRole("button", { name: "Back to ink" }).click();
  // A shift of 0 leaves just the rounding, which brings the expected points to the two decimals of
  // the stored ones.
  await expect
    .poll(async () => (await readNotebook(workspace)).objects.map(({ y, content }) => [y, content.points]))
    .toEqual(INK.map(({ y, content }) => [y, moved(content.points as [number, number][], 0)]));
  await models.stop();
});

test("an answer of no use leaves the handwriting, and so does one that comes too late", async ({
  page,
  workspace,
}) => {
  const models = await startModels();
  const paper = await openNotebook(page, workspace, { objects: INK });
  await page.evaluate((config) => globalThis.desktopBridge?.saveAIConfig?.(config), models.config());
  await circleInk(page, paper);
  const toMarkdown = page.getByRole("button", { name: "Convert to Markdown" });
  const toSvg = page.getByRole("button", { name: "Convert to SVG" });
  const status = page.getByRole("status");
  // Empty, illegible, no drawing, a drawing without a size, and an error from the server: in these
  // cases the ink must stay and the user must read why.
  for (const { reply, button, reason } of [
    { reply: { text: "" }, button: toMarkdown, reason: "Nothing readable was found" },
    { reply: { text: "ILLEGIBLE" }, button: toMarkdown, reason: "Nothing readable was found" },
    { reply: { text: "A Feynman diagram!" }, button: toSvg, reason: "answered without a drawing" },
    { reply: { text: "<svg><path d='M0 0'/></svg>" }, button: toSvg, reason: "The SVG has no size" },
    { reply: { text: "Overloaded", status: 400 }, button: toMarkdown, reason: "Overloaded" },
  ]) {
    models.reply(reply);
    await button.click();
    await expect(button).toBeEnabled();
    // The first two rows expect the same reason, so the old message could pass for the new one.
    // The checks for the button and for the "…" come before it for that reason.
    await expect(status).not.toHaveText(/…$/);
    await expect(status).toContainText(reason);
    // The selection is also what the next round starts from.
    await expect(page.getByText("2 Selected")).toBeVisible();
  }

  // A pause of 1.5 seconds leaves time to act while the answer is still on its way.
  models.reply({ text: "Too late", pause: 1500 });
  await toMarkdown.click();
  await page.getByRole("button", { name: "Stop waiting for the model" }).click();
  await expect(status).toContainText("Stopped. Nothing on the page was changed.");
  await toMarkdown.click();
  await expect(status).toContainText("Reading handwriting");
  // Takes the strokes away while the model reads them. The late answer must not put a text in
  // their place, and undo must bring back both strokes.
  await page.getByRole("button", { name: "Delete", exact: true }).click();
  await expect(status).toContainText("changed while it was being read");
  await page.getByRole("button", { name: /^Undo/ }).click();
  await expect
    .poll(async () => (await readNotebook(workspace)).objects.map((object) => object.id))
    .toEqual(["one", "two"]);
  await models.stop();
});

test("without a model, handwriting stays as it is and the reason is shown", async ({ page, workspace }) => {
  await circleInk(page, await openNotebook(page, workspace, { objects: INK }));
  await page.getByRole("button", { name: "Convert to Markdown" }).click();
  await expect(page.getByText(/No key is stored for .* Settings/)).toBeVisible();
  await expect(page.getByText("2 Selected")).toBeVisible();
  // Read once, without polling: the message is already there and nothing is expected to change.
  expect((await readNotebook(workspace)).objects.map((object) => object.id)).toEqual(["one", "two"]);
});

test("what was written across a converted text is still there when the notebook is opened again", async ({
  page,
  workspace,
}) => {
  // A text block as it stands after a conversion, carrying the strokes it came from. The extra
  // stroke at y 75 lies across it, since the text starts at y 60.
  const content = { text: "One\n\nTwo", inkStrokes: INK, inkBox: { x: 40, y: 60 }, sourceCount: 1 };
  const text = object("text", "paragraph", { y: 60 }, content);
  const paper = await openNotebook(page, workspace, { objects: [text, wave("correction", 75)] });
  await expect(paper.getByText("Two")).toBeVisible();
  const pen = await Pen.on(page, paper);
  // A short line far from both, drawn to make the app save. A third object in the file shows that
  // it did, and then the correction must still be at y 75 and not pushed below the text.
  await pen.write([500, 400], [550, 400]);
  await expect.poll(async () => (await readNotebook(workspace)).objects.length).toBe(3);
  expect((await readNotebook(workspace)).objects[1]).toMatchObject({ id: "correction", y: 75 });
});

/**
 * The loop spans x 90 to 380 and y 60 to 220, which encloses both strokes of INK. The page must
 * hold exactly those two there, or the wait for "2 Selected" fails.
 */
async function circleInk(page: Page, paper: Locator): Promise<void> {
  await page.getByRole("button", { name: /^Lasso/ }).click();
  const pen = await Pen.on(page, paper);
  await pen.write([90, 60], [380, 60], [380, 220], [90, 220], [90, 70]);
  await expect(page.getByText("2 Selected")).toBeVisible();
}

async function drag(page: Page, handle: Locator, dx: number, dy: number): Promise<void> {
  const box = await handle.boundingBox();
  // Takes hold 10 pixels inside the handle's corner, as the very edge might miss it.
  const [x, y] = [(box?.x ?? 0) + 10, (box?.y ?? 0) + 10];
  await page.mouse.move(x, y);
  await page.mouse.down();
  // Steps in between make it a drag with several moves, not one jump.
  await page.mouse.move(x + dx, y + dy, { steps: 5 });
  await page.mouse.up();
}

function moved(points: [number, number][], dx: number): number[][] {
  // For example 12.6176 becomes 12.62, and an x of 126 moved by 90 becomes 216. The height is
  // rounded but not moved, as the object's own y carries that.
  const round = (value: number): number => Math.round(value * 100) / 100;
  return points.map(([x, y]) => [round(x + dx), round(y)]);
}
