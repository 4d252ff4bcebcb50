import { bridge } from "../../bridge/bridge";
import { notice } from "../../notices";

const LOCAL_PATH = "local-path://";

/** Links to local files have an address of their own, which the text's container opens through the host. */
export function localPathAddress(path: string): string {
  return LOCAL_PATH + encodeURIComponent(path);
}

/** Opens what a link of a rendered text names. Addresses of other kinds do nothing. */
export function openLink(address: string, onOpenUrl?: (url: string) => void): void {
  if (address.startsWith(LOCAL_PATH)) {
    void openFile(decodeURIComponent(address.slice(LOCAL_PATH.length)));
  } else if (/^(https?|mailto):/i.test(address)) {
    onOpenUrl?.(address);
  }
}

async function openFile(path: string): Promise<void> {
  const answer = await bridge().openLocalPath?.(path);
  if (answer && !answer.success) notice(answer.error);
}
