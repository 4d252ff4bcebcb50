/*
 * Tests the quick launch store together with its storage. The module reads and rewrites the
 * storage while it is being imported, so each test prepares the text first and then imports a
 * fresh copy.
 */
import { beforeEach, expect, it, vi } from "vitest";

/**
 * Must equal the key in the module, or the tests would fill an entry that it never reads.
 */
const KEY = "vellora-quicklaunch";
const stored = new Map<string, string>();

/** The store as a new page finds it. */
function load(text: string) {
  stored.set(KEY, text);
  // Without the reset a second import would return the cached module with the items of the test
  // before.
  vi.resetModules();
  return import("./useQuickLaunch");
}

beforeEach(() => {
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => void stored.set(key, text),
  });
});

it("drops the links that once came with the application, from the storage too", async () => {
  // The blanks around label and address show that loading leaves the user's own entries as they
  // are.
  const own = { id: "custom-1", label: " Lab ", url: "https://lab.example ", emoji: "🔗" };
  const { useQuickLaunch } = await load(JSON.stringify([{ ...own, id: "arxiv" }, own]));
  expect(useQuickLaunch.getState().items).toEqual([own]);
  expect(JSON.parse(stored.get(KEY) ?? "")).toEqual([own]);
});

// The first text does not parse; the others parse but are no arrays.
it.each(["{", "{}", '"text"', "null"])("begins empty when it finds %s", async (text) => {
  const { useQuickLaunch } = await load(text);
  expect(useQuickLaunch.getState().items).toEqual([]);
});

it("keeps what is added and forgets what is removed", async () => {
  const { addQuickLaunch, removeQuickLaunch, useQuickLaunch } = await load("[]");
  // Ids are built from the clock, so times 1 and 2 give "custom-1" and "custom-2".
  vi.setSystemTime(1);
  addQuickLaunch({ label: "A", url: "a", emoji: "" });
  vi.setSystemTime(2);
  addQuickLaunch({ label: "B", url: "b", emoji: "" });
  removeQuickLaunch("custom-1");
  expect(useQuickLaunch.getState().items).toMatchObject([{ id: "custom-2", label: "B" }]);
  expect(JSON.parse(stored.get(KEY) ?? "")).toHaveLength(1);
  vi.useRealTimers();
});
