/*
 * Exercises the tab operations as plain functions from one state to the next, without the store.
 * One helper builds a state from a string of one-letter ids, another prints the strip with a star
 * at the active tab, so that expected orders can be read at a glance. Several tests compare with
 * `toBe`, because keeping the same object is part of what the operations promise.
 */
import { describe, expect, it } from "vitest";
import * as model from "./tabs";
import type { TabKind, TabsState, WorkspaceTab } from "./tabs";

/**
 * Each character becomes one tab, and the last one is active unless told otherwise: "ab" gives a
 * and an active b.
 */
function open(names: string, active = names.at(-1), type: TabKind = "pdf"): TabsState {
  const tabs = [...names].map((id): WorkspaceTab => ({ id, title: `T${id}`, type, active: id === active }));
  return { tabs, split: null };
}

/** The order of the strip, the active tab in capitals' place: "a *b c". */
function shown(state: TabsState): string {
  return state.tabs.map((tab) => (tab.active ? `*${tab.id}` : tab.id)).join(" ");
}

describe("opening", () => {
  it("activates a tab that is open already and leaves it as it is", () => {
    // The id is taken, so the new title and page are dropped.
    const next = model.openTab(open("ab"), { id: "a", title: "Other", type: "pdf", page: 3 });
    expect(shown(next)).toBe("*a b");
    expect(next.tabs[0]).toMatchObject({ title: "Ta" });
    expect(next.tabs[0]?.page).toBeUndefined();
  });

  it("leaves the tabs that do not change alone, so that their panes are not drawn again", () => {
    const before = open("abcd");
    const after = model.setActiveTab(before, "a");
    expect(after.tabs.slice(1, 3)).toEqual(before.tabs.slice(1, 3));
    expect(after.tabs[1]).toBe(before.tabs[1]);
  });

  it("numbers second views after the first one", () => {
    // Each copy goes directly behind its source, so the later view 3 stands before view 2.
    let state = model.duplicateTab(model.duplicateTab(open("p"), "p"), "p");
    expect(state.tabs.map((tab) => [tab.id, tab.title])).toEqual([
      ["p", "Tp"],
      ["p::view-3", "Tp (3)"],
      ["p::view-2", "Tp (2)"],
    ]);
    // The lowest free number is used: closing view 3 frees it. Copying view 2 first strips its own
    // suffix, so the title is "Tp (3)" and not "Tp (2) (3)".
    state = model.duplicateTab(model.closeTab(state, "p::view-3"), "p::view-2");
    expect(state.tabs.at(-1)).toMatchObject({ id: "p::view-3", title: "Tp (3)" });
  });

  it("refuses a second editor on one file", () => {
    const state = open("n", "n", "latex");
    expect(model.duplicateTab(state, "n")).toBe(state);
  });
});

it.each([
  ["c", "abc", "c", "a *b"],
  ["a", "abc", "a", "b *c"],
  ["a", "abc", "b", "*b c"],
])("closing %s of %s with %s active leaves %s", (id, names, active, expected) => {
  // If the active tab closes, the last remaining one takes over, wherever the closed one stood.
  expect(shown(model.closeTab(open(names, active), id))).toBe(expected);
});

it.each([
  ["a", 2, "b a *c"],
  ["a", 3, "b *c a"],
  ["c", 0, "*c a b"],
  ["b", 1, "a b *c"],
  ["b", 2, "a b *c"],
  ["a", 99, "b *c a"],
])("moving %s to gap %i gives %s", (id, gap, expected) => {
  // Gaps are counted before the tab is taken out. Moving a from place 0 to gap 2 lands it at place
  // 1, and both gaps next to b leave it where it is. Gap 99 is cut to 3.
  expect(shown(model.moveTab(open("abc"), id, gap))).toBe(expected);
});

describe("the split", () => {
  // Here c starts out active; splitting moves it behind a and activates a.
  const split = model.splitTabs(open("abc"), "a", "c");

  it("puts its two tabs beside each other", () => {
    expect(shown(split)).toBe("*a c b");
    expect(split.split).toEqual({ left: "a", right: "c", ratio: 0.5 });
  });

  it("keeps both sides wide enough, also when they are swapped", () => {
    // 0.95 is cut to 0.85, and swapping turns that into 1 − 0.85. Floating point makes this only
    // nearly 0.15, hence `toBeCloseTo`.
    const swapped = model.swapSplit(model.setSplitRatio(split, 0.95)).split;
    expect(swapped).toMatchObject({ left: "c", right: "a" });
    expect(swapped?.ratio).toBeCloseTo(0.15);
  });

  it("ends when one of its tabs goes by any road", () => {
    expect(model.closeTab(split, "c").split).toBeNull();
    expect(model.validSplit({ ...split, tabs: split.tabs.slice(0, 1) })).toBeNull();
    expect(model.validSplit(split)).toBe(split.split);
  });
});
