import { run } from "../processes";
import type { ChosenModel } from "./choose";

/** The command that the user wants run before each question, such as one that frees memory. */
export async function runBeforeRequest({ info, adapter }: ChosenModel, signal?: AbortSignal): Promise<void> {
  if (info.api !== "ollama" || !adapter.preLaunchCommand) return;
  const [program, ...values] = wordsOf(adapter.preLaunchCommand);
  if (program) await run(program, values, { timeout: 30_000, signal });
}

/** Words in quotes stay whole. There is no shell behind it. */
function wordsOf(command: string): string[] {
  return [...command.matchAll(/"([^"]*)"|'([^']*)'|(\S+)/g)].map(
    ([, double, single, bare]) => double ?? single ?? bare ?? "",
  );
}
