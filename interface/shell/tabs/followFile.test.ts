/*
 * Checks how open tabs react when a file or folder gets another path. Each test builds a tab list
 * through `openTab`, passes it to `followFile` with the old and the new path, and compares ids,
 * addresses, titles and the active mark. Together they cover a change of kind, a folder with a
 * second view and a split, and a new path that another tab already holds.
 */
import { expect, test } from "vitest";
import { followFile } from "./followFile";
import { tabForFile } from "./tabForFile";
import { duplicateTab, openTab, type TabsState, type WorkspaceTab } from "./tabs";

/**
 * The last path ends up active, because `openTab` activates what it adds.
 */
function opened(...paths: string[]): TabsState {
  const start: TabsState = { tabs: [], split: null };
  return paths.reduce(
    (state, path) => openTab(state, tabForFile({ name: path.split("/").at(-1) ?? "", path }) as WorkspaceTab),
    start,
  );
}

test("tabs follow their file, in the pane that its new name asks for", () => {
  const state = followFile(opened("/p/a.txt", "/p/ab.md"), "/p/a.txt", "/p/code/a.py");
  expect(state.tabs).toMatchObject([
    { id: "/p/code/a.py", url: "/p/code/a.py", title: "a.py", type: "code", active: false },
    { id: "/p/ab.md", active: true },
  ]);
});

test("a folder takes the tabs of its files along, second views and sides of a split too", () => {
  // An .html file opens as a browser tab, which may be duplicated; with a note, `duplicateTab`
  // would return the state unchanged and there would be no second view to move.
  const before = duplicateTab(opened("/p/x/a b.html"), "/p/x/a b.html");
  const [first, second] = before.tabs;
  const state = followFile(
    { ...before, split: { left: first?.id ?? "", right: second?.id ?? "", ratio: 0.5 } },
    "/p/x",
    "/p/y",
  );
  expect(state.tabs).toMatchObject([
    { id: "/p/y/a b.html", url: "app-file:///p/y/a%20b.html" },
    {
      id: "/p/y/a b.html::view-2",
      url: "app-file:///p/y/a%20b.html",
      title: "📝 a b.html (2)",
      active: true,
    },
  ]);
  expect(state.split).toMatchObject({ left: "/p/y/a b.html", right: "/p/y/a b.html::view-2" });
});

test("no two tabs get one id, and one is still chosen", () => {
  // The active tab for gone.md is closed first, which makes a.md active; a.md then takes over the
  // path together with that mark.
  const state = followFile(opened("/p/a.md", "/p/gone.md"), "/p/a.md", "/p/gone.md");
  expect(state.tabs).toMatchObject([{ id: "/p/gone.md", active: true }]);
});
