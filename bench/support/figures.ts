import type { Page } from "@playwright/test";

interface Comparison {
  unit?: string;
  /** Measured in the same run, on the same work. */
  baseline?: number;
  /** The most that is allowed, in the figure's own unit. */
  limit?: number;
}

/** Prints one measured figure, with what it is held against. */
export function report(name: string, value: number, { unit = "ms", baseline, limit }: Comparison = {}): void {
  const parts = [
    baseline === undefined
      ? null
      : `baseline ${round(baseline)} ${unit}, ratio ${(value / baseline).toFixed(2)}`,
    limit === undefined ? null : `limit ${round(limit)} ${unit}${value > limit ? " — MISSED" : ""}`,
  ].filter(Boolean);
  console.log(`${name}: ${round(value)} ${unit}${parts.length > 0 ? ` (${parts.join(", ")})` : ""}`);
}

function round(value: number): string {
  return value >= 100 ? value.toFixed(0) : value.toFixed(value >= 10 ? 1 : 2);
}

export function median(values: number[]): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}

/**
 * Watches for how long the page is held. The answer is the longest time, in ms, that it could not react
 * while `work` went on.
 */
export async function longestHold(page: Page, work: () => Promise<void>): Promise<number> {
  await page.evaluate(() => {
    const state = { longest: 0, last: performance.now(), on: true };
    Object.assign(globalThis, { holdWatch: state });
    const channel = new MessageChannel();
    channel.port1.onmessage = () => {
      const now = performance.now();
      state.longest = Math.max(state.longest, now - state.last);
      state.last = now;
      if (state.on) channel.port2.postMessage(null);
    };
    channel.port2.postMessage(null);
  });
  await work();
  return page.evaluate(() => {
    const state = (globalThis as unknown as { holdWatch: { longest: number; on: boolean } }).holdWatch;
    state.on = false;
    return state.longest;
  });
}
