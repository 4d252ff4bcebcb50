import { useEffect, useState } from "react";
import { copyText } from "./clipboard";

const SHOWN_FOR = 2000;

/** Copies a text, and tells for a moment that it worked. */
export function useCopy(text: string): { isCopied: boolean; copy(): void } {
  const [isCopied, setIsCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setIsCopied(false), SHOWN_FOR);
    return () => clearTimeout(timer);
  }, [isCopied]);
  return { isCopied, copy: () => void copyText(text).then(setIsCopied) };
}
