// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from "vitest";

const PROJECT = { id: "a", name: "Thesis", status: "active", last_path: "/a", created_at: 1, updated_at: 1 };
const NOTE = { id: "/a/n.md", title: "n.md", type: "note", url: "/a/n.md", active: true };

/** A page that has just been opened, on a host that stores this; an error is what reading rejects with. */
async function open(stored: Record<string, unknown>) {
  // Gives each test fresh stores. The modules are therefore imported below, after the reset and
  // after the bridge is in place; a static import would hand the test other instances than the
  // session uses.
  vi.resetModules();
  const saved: [key: string, value: unknown][] = [];
  globalThis.desktopBridge = {
    async loadAppData(key) {
      // Throwing inside an async function makes the read reject, as a failing disk would.
      if (stored[key] instanceof Error) throw stored[key];
      return stored[key] ?? null;
    },
    async saveAppData(key, value) {
      saved.push([key, value]);
      return true;
    },
    getProjects: async () => [PROJECT],
    fileExists: async () => true,
  };
  const { startSession } = await import("./session");
  const { tabs, useTabs } = await import("../tabs/useTabs");
  const { useProjects } = await import("../projects/useProjects");
  await startSession();
  // `saved` filters when called, so it also counts writes made after the start, and leaves out
  // other keys.
  return { saved: () => saved.filter(([key]) => key === "tabs"), tabs, useTabs, useProjects };
}

beforeEach(() => {
  HTMLElement.prototype.showPopover = () => undefined;
  // Text left by an earlier test could otherwise satisfy the check for the error message.
  document.body.replaceChildren();
});

it("brings the tabs and the last project back", async () => {
  const page = await open({ tabs: [NOTE], lastProjectId: "a", lastProject: "/a" });
  expect(page.useTabs.getState().tabs).toEqual([NOTE]);
  // The folder may arrive after `startSession` has resolved. The tabs are compared once more
  // afterwards, to show that opening the project leaves them alone.
  await vi.waitFor(() => expect(page.useProjects.getState()).toMatchObject({ folder: "/a" }));
  expect(page.useTabs.getState().tabs).toEqual([NOTE]);
});

it("saves nothing over tabs that could not be read, until the user changes them", async () => {
  const page = await open({ tabs: new Error("The disk does not answer."), lastProjectId: "a" });
  // An empty list written here would replace the stored tabs that merely could not be read.
  expect(page.saved()).toEqual([]);
  expect(document.body.textContent).toContain("The disk does not answer.");
  expect(page.useProjects.getState().active?.id).toBe("a");
  page.tabs.open({ id: "new", title: "New", type: "note" });
  expect(page.saved()).toHaveLength(1);
});
