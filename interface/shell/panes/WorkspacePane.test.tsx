// @vitest-environment happy-dom
import { act } from "react";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { WorkspaceTab } from "../tabs/tabs";
import { tabs } from "../tabs/useTabs";
import { WorkspacePane } from "./WorkspacePane";

// React checks this flag before it accepts act() in an environment; without it, the act calls
// below would log warnings.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/** How often each tab's pane was drawn. */
const drawn = vi.hoisted(() => new Map<string, number>());

function Pane({ tab }: { tab: WorkspaceTab }) {
  // Throws before the count, so a broken pane leaves no entry in drawn.
  if (tab.content === "broken") throw new Error("This file confuses its pane.");
  // Counts renders, not mounts: a pane that stays in the page but is rendered a second time shows
  // up as 2.
  drawn.set(tab.id, (drawn.get(tab.id) ?? 0) + 1);
  return <p>Pane of {tab.id}</p>;
}

// Only the choice of the pane is replaced, so what gets mounted, kept or caught is still decided
// by the real WorkspacePane and what it renders.
vi.mock("./paneForTab", () => ({ paneForTab: (tab: WorkspaceTab) => <Pane tab={tab} /> }));

const project = { projectDir: "/p" };

let root: Root;

/**
 * Sets the shared root that afterEach unmounts, so each test must call this once.
 */
async function show(): Promise<HTMLElement> {
  const place = document.createElement("div");
  root = createRoot(place);
  await act(async () => root.render(<WorkspacePane project={project} />));
  return place;
}

function open(...ids: string[]): void {
  // An id such as "pdf1" gives a tab of a type that waits to be shown; "a" gives a note, which
  // mounts even while hidden.
  for (const id of ids) tabs.open({ id, title: id, type: id.startsWith("pdf") ? "pdf" : "note" });
}

beforeEach(() => {
  drawn.clear();
  // The tabs live in a module-wide store, so those of the last test would otherwise still be open.
  tabs.closeAll();
});

afterEach(() => act(async () => root.unmount()));

it("draws no pane again when another tab is chosen or moved", async () => {
  open("a", "b", "c");
  await show();
  await act(async () => tabs.activate("a"));
  await act(async () => tabs.move("a", 3));
  expect(Object.fromEntries(drawn)).toEqual({ a: 1, b: 1, c: 1 });
});

it("starts a PDF only when somebody looks at it, and keeps it then", async () => {
  open("pdf1", "pdf2", "a");
  await show();
  expect([...drawn.keys()]).toEqual(["a"]);
  await act(async () => tabs.activate("pdf2"));
  await act(async () => tabs.activate("a"));
  expect(Object.fromEntries(drawn)).toEqual({ a: 1, pdf2: 1 });
});

it("keeps a pane that cannot be drawn to itself", async () => {
  // React reports render errors through console.error, even those that a boundary catches.
  vi.spyOn(console, "error").mockImplementation(() => undefined);
  open("a");
  tabs.open({ id: "bad", title: "Bad", type: "note", content: "broken" });
  const place = await show();
  expect(place.textContent).toContain("Bad cannot be shown");
  expect(place.textContent).toContain("This file confuses its pane.");
  expect(place.textContent).toContain("Pane of a");
  await act(async () => tabs.close("bad"));
  expect(place.textContent).toBe("Pane of a");
});
