// @vitest-environment happy-dom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { useAsyncAction, type ActionResult } from "./useAsyncAction";

// React expects this flag wherever `act` is used, and warns without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Each render replaces `latest` in the returned object. Read it through that object after every
 * step, since a copy taken earlier keeps the old state.
 */
function mount(action: () => Promise<ActionResult>): { latest: ReturnType<typeof useAsyncAction> } {
  const seen = {} as { latest: ReturnType<typeof useAsyncAction> };
  function Harness() {
    const latest = useAsyncAction(action);
    Object.assign(seen, { latest });
    return null;
  }
  act(() => createRoot(document.createElement("div")).render(<Harness />));
  return seen;
}

// The columns are the name, the action, the state and error expected after it, and how many
// milliseconds that state lasts.
it.each<[string, () => Promise<ActionResult>, string, string, number]>([
  ["true", async () => true, "done", "", 1600],
  ["false", async () => false, "failed", "", 4000],
  [
    "a record",
    async () => ({ ok: false, error: "the PDF does not exist yet" }),
    "failed",
    "the PDF does not exist yet",
    4000,
  ],
  ["a throw", () => Promise.reject(new Error("No disk")), "failed", "No disk", 4000],
])("an action that ends with %s", async (_name, action, state, error, shownFor) => {
  const button = mount(action);
  await act(() => button.latest.run());
  expect(button.latest).toMatchObject({ state, error });
  // One millisecond short of the time the state still holds; the next one turns it to idle, while
  // the error remains.
  await act(async () => void vi.advanceTimersByTime(shownFor - 1));
  expect(button.latest.state).toBe(state);
  await act(async () => void vi.advanceTimersByTime(1));
  expect(button.latest).toMatchObject({ state: "idle", error });
});

it("runs once however often the button is pressed", async () => {
  // Collects the resolvers, so that its length counts the calls and the test decides when the
  // action ends.
  const finish: ((result: boolean) => void)[] = [];
  const button = mount(() => new Promise((resolve) => finish.push(resolve)));
  // Both presses come before React renders again, so a check of the rendered state would let the
  // second through.
  await act(async () => {
    void button.latest.run();
    void button.latest.run();
  });
  expect(finish).toHaveLength(1);
  await act(async () => finish[0]?.(true));
  expect(button.latest.state).toBe("done");
});
