import { randomUUID } from "node:crypto";
import { readdirSync, readFileSync } from "node:fs";

/** Given to a host, it is in the environment of all that the host starts. */
export const processMark = { JOURNEY: randomUUID() };

/** The marked processes that have a word in their command line. */
export function markedProcesses(word: string): number[] {
  return readdirSync("/proc")
    .filter((name) => /^\d+$/.test(name))
    .filter((pid) => {
      try {
        return (
          readFileSync(`/proc/${pid}/cmdline`, "utf8").includes(word) &&
          readFileSync(`/proc/${pid}/environ`, "utf8").includes(processMark.JOURNEY)
        );
      } catch {
        // It has ended meanwhile.
        return false;
      }
    })
    .map(Number);
}
