/*
 * Keeps token counts per local day and model in one JSON record and adds them up for today and the
 * current month. A finished call is first emitted to the window, then merged into the record in a
 * queued task. Reading, adding and writing share that task, because two overlapping rounds would
 * start from the same totals and lose a call.
 */
import type { LanguageModelUsage } from "ai";
import type { AssistantBridge, UsageTotals } from "../../bridge/assistant";
import type { Page } from "../family";
import { inOrder } from "../files/writeWhole";
import type { Home } from "../home";
import { readRecord, writeRecord } from "../records";
import type { ChosenModel } from "./choose";

type ModelTotals = UsageTotals & { provider: string; model_name: string };
/** By day ("2026-03-01"), and within one by provider and model. */
type Days = Record<string, Record<string, ModelTotals>>;

/**
 * The summary needs at most the 31 days of the current month, so this must not drop below that.
 */
const KEPT_DAYS = 62;

/** Counts a finished model call and tells the window. When it cannot be stored, the answer still counts. */
export function countUsage(
  { home, emit }: Pick<Page, "home" | "emit">,
  chosen: ChosenModel,
  usage: LanguageModelUsage,
): void {
  const { inputTokens, outputTokens, inputTokenDetails, outputTokenDetails } = usage;
  // Counts go out as the model reported them, possibly undefined; only the stored copy turns those
  // into 0.
  emit("onAiTokenUsage", {
    promptTokenCount: inputTokens,
    cachedContentTokenCount: inputTokenDetails.cacheReadTokens,
    candidatesTokenCount: outputTokens,
    thoughtsTokenCount: outputTokenDetails.reasoningTokens,
  });
  const call: ModelTotals = {
    provider: chosen.provider,
    model_name: chosen.modelName,
    input: inputTokens ?? 0,
    cached: inputTokenDetails.cacheReadTokens ?? 0,
    output: outputTokens ?? 0,
    calls: 1,
  };
  const file = fileOf(home);
  inOrder(`usage of ${file}`, async () => {
    const days = (await readRecord(file)) as Days | null;
    const today = { ...days?.[dayOf(0)] };
    today[chosen.pin] = added(call, today[chosen.pin]);
    // ISO dates sort as text. On 2026-03-31 the limit is 2026-01-28: that day is dropped,
    // 2026-01-29 stays.
    const kept = Object.entries(days ?? {}).filter(([day]) => day > dayOf(KEPT_DAYS));
    // Today comes last so that it replaces its older copy among the kept days.
    await writeRecord(file, { ...Object.fromEntries(kept), [dayOf(0)]: today });
  }).catch((error: unknown) => home.log.write("assistant", `Token usage was not stored: ${String(error)}`));
}

export async function usageSummary(home: Home): ReturnType<AssistantBridge["getAiUsageSummary"]> {
  const days = ((await readRecord(fileOf(home))) as Days | null) ?? {};
  const month = Object.entries(days)
    .filter(([day]) => day.startsWith(dayOf(0).slice(0, 7)))
    .map(([, models]) => models);
  const byModel = new Map<string, ModelTotals>();
  for (const [pin, totals] of month.flatMap((models) => Object.entries(models))) {
    byModel.set(pin, added(totals, byModel.get(pin)));
  }
  return {
    success: true,
    today: sum(Object.values(days[dayOf(0)] ?? {})),
    month: sum([...byModel.values()]),
    byModel: [...byModel.values()],
  };
}

function added(totals: ModelTotals, before: ModelTotals | undefined): ModelTotals {
  // The sums overwrite the four counts, while provider and name come from `totals`: 100 and 40
  // input tokens give 140.
  return { ...totals, ...sum(before ? [totals, before] : [totals]) };
}

function sum(entries: UsageTotals[]): UsageTotals {
  const total = { input: 0, cached: 0, output: 0, calls: 0 };
  for (const entry of entries) {
    for (const key of ["input", "cached", "output", "calls"] as const) total[key] += entry[key];
  }
  return total;
}

/** As the user's calendar has it. */
function dayOf(daysAgo: number): string {
  // The offset is negative east of UTC, so subtracting it makes the UTC text show the local date:
  // at UTC+2, 23:30 UTC on 1 March gives 2 March.
  const offset = new Date().getTimezoneOffset() * 60_000;
  return new Date(Date.now() - offset - daysAgo * 86_400_000).toISOString().slice(0, 10);
}

function fileOf(home: Home): string {
  return home.path("usage.json");
}
