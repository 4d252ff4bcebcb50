import { useCallback, useState, type RefCallback } from "react";

/** Whether an element has less than a width, in px. The first value is for its `ref`. */
export function useIsNarrow(least: number): [ref: RefCallback<HTMLElement>, isNarrow: boolean] {
  const [isNarrow, setIsNarrow] = useState(false);
  const ref = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      const measure = (): void => {
        // A hidden tab has no width and keeps its layout.
        if (element.clientWidth > 0) setIsNarrow(element.clientWidth < least);
      };
      // Once at once, before anything shows.
      measure();
      const sizes = new ResizeObserver(measure);
      sizes.observe(element);
      return () => sizes.disconnect();
    },
    [least],
  );
  return [ref, isNarrow];
}
