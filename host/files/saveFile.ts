import path from "node:path";
import type { Outcome } from "../../bridge/outcome";
import { attempt } from "../sentence";
import { makeFolder } from "./change";
import { writeWhole } from "./writeWhole";

/** Replaces a user's file, with the folders that it needs, and answers how that went. */
export function saveFile(file: string, content: string | Uint8Array): Promise<Outcome> {
  return attempt(`${path.basename(file)} could not be saved`, async () => {
    await makeFolder(path.dirname(file));
    await writeWhole(file, content);
    return { success: true as const };
  });
}
