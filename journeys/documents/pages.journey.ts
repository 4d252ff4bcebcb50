/*
 * Shows web content in frames inside the app. The first test opens a project page whose script
 * tries to reach the app around it and reports what it got. The second runs a small local site and
 * walks through it by address, link and back button, up to a page that forbids being framed.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, openProject, test } from "../support/workspace";

/** Tries every way out of its frame and writes down what came of it. */
const CURIOUS = `<!doctype html><title>Curious</title><p id="told">…</p><script>
  const tries = {
    bridge: () => parent.desktopBridge.readFile,
    page: () => parent.document.body,
    storage: () => localStorage.length,
    greeting: () => fetch("/bridge/greeting").then((answer) => answer.text()),
    secret: () => fetch("/bridge/greeting", { credentials: "include", mode: "cors" }).then((answer) => answer.text()),
    socket: () => new Promise((resolve, reject) => {
      const socket = new WebSocket("ws://" + location.host + "/bridge/socket?page=other");
      socket.onopen = resolve;
      socket.onerror = reject;
    }),
    top: () => { top.location = "about:blank"; },
  };
  (async () => {
    const reached = [];
    for (const [name, attempt] of Object.entries(tries)) {
      try { await attempt(); reached.push(name); } catch {}
    }
    told.textContent = "Reached: " + (reached.join(", ") || "nothing");
  })();
</script>`;

test("a page of the project runs its scripts away from the bridge", async ({ page, workspace }) => {
  // Each of %, # and ? has a meaning of its own in an address. Unless the name is encoded, the
  // path would end early or be misread.
  await workspace.write("50% C# plot?.html", CURIOUS);
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "50% C# plot?.html" }).click();
  const frame = page.frameLocator("iframe");
  // The line is written after the last attempt has ended, so one wait covers them all. An attempt
  // that succeeds would add its name, as in "Reached: storage".
  await expect(frame.getByText("Reached: nothing")).toBeVisible();

  // The frame must follow the file without a new click.
  await workspace.write("50% C# plot?.html", "<p>Drawn anew</p>");
  await expect(frame.getByText("Drawn anew")).toBeVisible();
});

test("web pages open from their address, and one that refuses frames says so", async ({
  page,
  workspace,
}) => {
  // Title and text repeat the requested path, so a check can tell which page is shown and which
  // name its tab took. /closed alone carries the header that forbids frames.
  const site = createServer((request, response) => {
    response.setHeader("Content-Type", "text/html");
    if (request.url === "/closed") response.setHeader("X-Frame-Options", "DENY");
    response.end(`<title>Page ${request.url}</title><a href="/next">Go on</a><p>This is ${request.url}</p>`);
  });
  // Port 0 lets the system pick a free one. It is known once the server listens, so the address is
  // built after this wait.
  await new Promise<void>((resolve) => site.listen(0, "127.0.0.1", resolve));
  const address = `http://localhost:${(site.address() as AddressInfo).port}`;
  try {
    await openProject(page, workspace);
    await page.getByRole("button", { name: "Browser" }).first().click();
    const field = page.getByRole("textbox", { name: "Address" });
    const frame = page.frameLocator("iframe");
    await field.fill(`${address}/first`);
    await field.press("Enter");
    await expect(frame.getByText("This is /first")).toBeVisible();
    await expect(page.getByRole("tab", { name: "Page /first" })).toBeVisible();

    await frame.getByRole("link", { name: "Go on" }).click();
    await expect(frame.getByText("This is /next")).toBeVisible();
    // The step to /next was taken inside the frame, by its link, and the app's own button has to
    // undo it.
    await page.getByRole("button", { name: "Back" }).click();
    await expect(frame.getByText("This is /first")).toBeVisible();

    await field.fill(`${address}/closed`);
    await field.press("Enter");
    // The browser shows nothing of a refused page, so the app has to say it and offer another way.
    await expect(page.getByText("This page cannot be shown here")).toBeVisible();
    await expect(page.getByRole("button", { name: "Open in default browser" }).first()).toBeVisible();
  } finally {
    // Connections the browser keeps open would hold the server up after close, also when a check
    // above has failed.
    site.closeAllConnections();
    site.close();
  }
});
