/*
 * Checks that a `Saver` never runs two writes at once, that a change made during a write gets a
 * write of its own, and that a failed write leaves the work dirty until a later one succeeds.
 */
import { expect, it, vi } from "vitest";
import { Saver } from "./saver";

it("writes one state at a time and ends with the newest", async () => {
  let text = "a";
  const written: string[] = [];
  let going = 0;
  const saver = new Saver({
    delay: null,
    onState: () => undefined,
    async write() {
      going += 1;
      expect(going).toBe(1);
      // Taken before the wait, so the first write holds "a" although the text becomes "ab" while
      // it runs.
      const now = text;
      await new Promise((resolve) => setTimeout(resolve, 5));
      written.push(now);
      going -= 1;
    },
  });
  saver.changed();
  const first = saver.flush();
  text = "ab";
  saver.changed();
  // Both flushes share one running promise: its loop finds 2 changes against 1 saved and writes
  // again.
  await Promise.all([first, saver.flush()]);
  expect(written).toEqual(["a", "ab"]);
  expect(saver.isDirty()).toBe(false);
});

it("stays unsaved after a failed write, says why, and tries again with the next change", async () => {
  const write = vi.fn().mockRejectedValueOnce(new Error("The disk is full.")).mockResolvedValue(undefined);
  const states: string[] = [];
  const saver = new Saver({
    delay: 1,
    write,
    onState: (state, error) => states.push(`${state} ${error}`.trim()),
  });
  saver.changed();
  await expect(saver.flush()).rejects.toThrow("The disk is full.");
  expect(saver.isDirty()).toBe(true);
  saver.changed();
  // No flush is called here; the timer of 1 ms that `changed` set starts the second write.
  await expect.poll(() => saver.isDirty()).toBe(false);
  expect(states).toEqual(["saving", "error The disk is full.", "saving", "saved"]);
});
