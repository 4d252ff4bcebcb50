import { bridge } from "../bridge/bridge";
import { notice } from "../notices";

/** Shows a file or folder in the system's file manager. */
export async function revealFile(path: string): Promise<void> {
  const answer = await bridge().revealInExplorer?.(path);
  if (answer && !answer.success) notice(answer.error);
}
