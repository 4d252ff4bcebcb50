import { createHash } from "node:crypto";
import type { AppDataBridge } from "../../bridge/appData";
import type { Family } from "../family";
import type { Home } from "../home";
import { readRecord, writeRecord } from "../records";

/** Values that the interface keeps between sessions, one file a key. */
export const appDataFamily: Family<AppDataBridge> = {
  open: ({ home }) => ({
    async loadAppData(key) {
      return readRecord(fileOf(home, key));
    },
    async saveAppData(key, value) {
      try {
        await writeRecord(fileOf(home, key), value);
        return true;
      } catch (error) {
        home.log.write("appData", `A value could not be saved: ${String(error)}`);
        return false;
      }
    },
  }),
};

/** Keys hold ids of any form, so the readable part of a file name is followed by the whole key's digest. */
function fileOf(home: Home, key: string): string {
  const readable = key.replace(/[^A-Za-z0-9_-]+/g, "_").slice(0, 60);
  const digest = createHash("sha256").update(key).digest("hex").slice(0, 16);
  return home.path("data", `${readable}-${digest}.json`);
}
