// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from "vitest";
import { onRevealLine, requestRevealLine, takePendingReveal } from "./revealLine";

// Gives the next test the real clock back, even when an assertion fails halfway.
afterEach(() => vi.useRealTimers());

it("waits for an editor that opens soon, under any spelling of the path", () => {
  vi.useFakeTimers();
  requestRevealLine("C:\\Proj\\Main.tex", 12, 14);
  // Two seconds lie within the 15 000 ms for which a request holds; the 16 seconds below do not.
  vi.advanceTimersByTime(2_000);
  expect(takePendingReveal("c:/proj/main.tex")).toEqual({ line: 12, lineEnd: 14 });
  expect(takePendingReveal("c:/proj/main.tex")).toBeNull();

  requestRevealLine("/p/a.tex", 3);
  vi.advanceTimersByTime(16_000);
  expect(takePendingReveal("/p/a.tex")).toBeNull();
});

it("reaches an open editor at once, and once", () => {
  const reveal = vi.fn();
  const remove = onRevealLine("/p/a.tex", reveal);
  requestRevealLine("/p/b.tex", 1);
  requestRevealLine("/p/a.tex", 0);
  requestRevealLine("/p/a.tex", 7);
  expect(reveal.mock.calls).toEqual([[7, undefined]]);
  expect(takePendingReveal("/p/a.tex")).toBeNull();
  remove();
});
