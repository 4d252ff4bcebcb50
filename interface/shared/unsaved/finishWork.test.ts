/*
 * Checks which work is saved, what the user is asked and whether closing may go on. Each test
 * registers made-up work in the real registry, scripts the dialog's answers and then calls
 * finishWork. The registry outlives a test, so what was registered is removed after each one.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { chooseAction } from "../dialogs";
import { finishWork } from "./finishWork";
import { registerUnsaved, type UnsavedWork } from "./registry";

vi.mock("../dialogs", () => ({ chooseAction: vi.fn() }));
const choose = vi.mocked(chooseAction);
const removers: (() => void)[] = [];

function hold(area: string, work: UnsavedWork): void {
  removers.push(registerUnsaved(() => work, area));
}

beforeEach(() => choose.mockReset());
// Emptying the list while running it keeps a remover from being called again after the next test.
afterEach(() => removers.splice(0).forEach((remove) => remove()));

it("finishes only the unsaved work of the tab that is closed, without asking when the pane saves by itself", async () => {
  const flush = vi.fn(async () => undefined);
  const other = vi.fn(async () => undefined);
  // Of these three only the first is both dirty and in area "a"; the other two share a flush that
  // must stay untouched.
  hold("a", { isDirty: () => true, flush });
  hold("a", { isDirty: () => false, flush: other });
  hold("b", { isDirty: () => true, flush: other });
  expect(await finishWork("a")).toBe(true);
  expect(flush).toHaveBeenCalledOnce();
  expect(other).not.toHaveBeenCalled();
  expect(choose).not.toHaveBeenCalled();
});

it.each([
  { answer: "Save", saved: 1, goes: true },
  { answer: "Don't save", saved: 0, goes: true },
  { answer: null, saved: 0, goes: false },
])("does what the user answers: $answer", async ({ answer, saved, goes }) => {
  const save = vi.fn(async () => undefined);
  hold("a", { name: "fit.py", isDirty: () => true, save });
  choose.mockResolvedValueOnce(answer);
  // Without an area, work from everywhere is included.
  expect(await finishWork()).toBe(goes);
  expect(choose.mock.lastCall?.[0]).toContain('"fit.py"');
  expect(save).toHaveBeenCalledTimes(saved);
});

it("does not let work go that could not be saved, unless the user says so", async () => {
  const flush = (): Promise<void> => Promise.reject(new Error("The disk is full."));
  hold("a", { isDirty: () => true, flush });
  // One answer for each call below. Work that flushes raises no save question, so both answers go
  // to the question about the failure.
  choose.mockResolvedValueOnce(null).mockResolvedValueOnce("Close without saving");
  expect(await finishWork("a")).toBe(false);
  expect(choose.mock.lastCall?.[0]).toContain("The disk is full.");
  expect(await finishWork("a")).toBe(true);
});
