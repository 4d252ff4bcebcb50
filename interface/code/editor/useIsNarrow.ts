import { useCallback, useState, type RefCallback } from "react";

/** Whether an element has less than a width, in px. The first value is for its `ref`. */
export function useIsNarrow(least: number): [ref: RefCallback<HTMLElement>, isNarrow: boolean] {
  const [isNarrow, setIsNarrow] = useState(false);
  const ref = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      const sizes = new ResizeObserver(([entry]) => {
        const width = entry!.contentRect.width;
        // A hidden tab has none and keeps its layout.
        if (width > 0) setIsNarrow(width < least);
      });
      sizes.observe(element);
      return () => sizes.disconnect();
    },
    [least],
  );
  return [ref, isNarrow];
}
