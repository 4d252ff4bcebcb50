/*
 * Checks which stored tabs come back after a restart, using a small set of paths as the disk.
 * Stored data may be of any shape, so broken entries and values that are no list are tried as
 * well.
 */
import { expect, it } from "vitest";
import { restorableTabs } from "./restorableTabs";

const present = new Set(["/p/a.pdf", "/p/my page.html", "/p/100% #1.html"]);

async function exists(path: string): Promise<boolean> {
  // Stands for a drive that cannot be asked. A failed check does not count as a missing file, so
  // the tab is kept.
  if (path.includes("unreachable")) throw new Error("The drive does not answer.");
  return present.has(path);
}

it.each([
  [{ type: "pdf", url: "/p/a.pdf" }, true],
  [{ type: "pdf", url: "/p/gone.pdf" }, false],
  [{ type: "pdf", url: "/p/unreachable.pdf" }, true],
  [{ type: "note", url: "/p/gone.md" }, true],
  [{ type: "browser", url: "https://example.org/" }, true],
  [{ type: "browser", url: "app-file:///p/my%20page.html?v=3" }, true],
  [{ type: "browser", url: "app-file:///p/100% #1.html" }, true],
  [{ type: "browser", url: "app-file:///p/gone.html" }, false],
  [{ type: "note", title: { broken: true } }, false],
])("%j comes back: %s", async (tab, expected) => {
  // The case is spread last, so its fields replace the sound defaults, such as the title that is
  // no string.
  const tabs = await restorableTabs([{ id: "x", title: "x", active: true, ...tab }], exists);
  expect(tabs.length === 1).toBe(expected);
});

it("shows the first tab when the active one has gone", async () => {
  const tabs = await restorableTabs(
    [
      { id: "old", title: "Old", type: "marimo" },
      { id: "b", title: "B", type: "pdf", url: "/p/gone.pdf", active: true },
    ],
    exists,
  );
  // The active tab is dropped with its PDF, so the first one kept is activated; the stored type
  // "marimo" comes back as "code".
  expect(tabs).toEqual([{ id: "old", title: "Old", type: "code", active: true }]);
});

it.each([null, "text", {}, [], [null, 5]])("makes nothing of %j", async (saved) => {
  expect(await restorableTabs(saved, exists)).toEqual([]);
});
