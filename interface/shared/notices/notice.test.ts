// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { isFailure, notice } from "./notice";

// Whole words decide, in either case: "failure", "errors" and "unavailable" do not count, nor does
// "couldn’t" with a curly apostrophe.
it.each([
  ["It could not be removed.", true],
  ["Export failed. Check console for details.", true],
  ["ERROR: no such file", true],
  ["The host refused it (failed)", true],
  ["Can't open it", true],
  ["Open a project first — a Jupyter notebook is saved in its code/ folder.", false],
  ["A failure of errors, unavailable", false],
  ["It couldn\u2019t be read", false],
])("%s stays: %s", (text, expected) => {
  expect(isFailure(text)).toBe(expected);
});

describe("a notice", () => {
  const shown = (): string[] =>
    [...document.querySelectorAll("[role=status], [role=alert]")].map((toast) => toast.textContent ?? "");

  beforeEach(() => {
    vi.useFakeTimers();
    // The test's page has no top layer.
    HTMLElement.prototype.showPopover = () => undefined;
    HTMLElement.prototype.hidePopover = () => undefined;
  });
  afterEach(() => {
    vi.useRealTimers();
    // This removes the stack element too, so the next test's first notice makes a new one.
    document.body.replaceChildren();
  });

  it("goes by itself, but not while the pointer is on it", () => {
    notice("Saved");
    const toast = document.querySelector("[role=status]");
    toast?.dispatchEvent(new Event("pointerenter"));
    // Far beyond the usual six seconds: entering with the pointer cancelled the timer.
    vi.advanceTimersByTime(20_000);
    expect(shown()).toHaveLength(1);
    toast?.dispatchEvent(new Event("pointerleave"));
    // Leaving starts a full new wait of 3000 ms, here 2999 and then 1, whatever was left of the
    // first.
    vi.advanceTimersByTime(2_999);
    expect(shown()).toHaveLength(1);
    vi.advanceTimersByTime(1);
    expect(shown()).toEqual([]);
  });

  it("stays until it is dismissed when it reports a failure, and never reads markup", () => {
    // An empty message shows nothing, so the list below holds one entry only.
    notice("");
    notice("<b>It failed</b>");
    vi.advanceTimersByTime(60_000);
    // The tags appear as plain characters, and the × is the text of the dismiss button inside the
    // toast.
    expect(shown()).toEqual(["<b>It failed</b>×"]);
    document.querySelector<HTMLElement>("[aria-label=Dismiss]")?.click();
    expect(shown()).toEqual([]);
  });
});
