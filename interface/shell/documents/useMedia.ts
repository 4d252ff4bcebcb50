import { useEffect, useState } from "react";
import { filePathOf } from "../../../bridge/rules/fileAddress";
import { bridge } from "../../shared/bridge/bridge";
import { existingAddress } from "../../shared/files/existingAddress";

/** The file behind a media tab's address, as a player can take it; null until it is found. */
export function useMedia(address: string): { url: string; path: string } | null {
  const [found, setFound] = useState<string | null>(null);
  useEffect(() => {
    let isWanted = true;
    void existingAddress(address).then((existing) => isWanted && setFound(existing));
    return () => {
      isWanted = false;
    };
  }, [address]);
  if (found === null) return null;
  return { url: bridge().getFileUrl?.(found) ?? found, path: filePathOf(found) };
}
