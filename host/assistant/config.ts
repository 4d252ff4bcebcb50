import type { AIConfig } from "../../bridge/assistant";
import type { Home } from "../home";
import { readRecord, writeRecord } from "../records";

/**
 * The assistant's configuration with the user's keys, in a file that only the user can read. Null when
 * none was ever stored; rejects when it cannot be read.
 */
export async function loadConfig(home: Home): Promise<AIConfig | null> {
  return (await readRecord(configFile(home))) as AIConfig | null;
}

/** What cannot be read is not written over: it may still hold the user's keys. */
export async function saveConfig(home: Home, config: AIConfig): Promise<void> {
  await loadConfig(home);
  await writeRecord(configFile(home), config);
}

function configFile(home: Home): string {
  return home.path("assistant.json");
}
