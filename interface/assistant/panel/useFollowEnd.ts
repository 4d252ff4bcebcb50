import { useEffect, useRef, type RefObject } from "react";

/** This near to its end, a list counts as standing there. */
const NEAR = 48;

/**
 * Keeps a growing list at its end, unless the user scrolled up to read. The answer goes to the end and
 * follows it again.
 */
export function useFollowEnd(scroller: RefObject<HTMLElement | null>): () => void {
  const isFollowing = useRef(true);
  useEffect(() => {
    const area = scroller.current;
    const content = area?.firstElementChild;
    if (!area || !content) return;
    let lastTop = area.scrollTop;
    const onScroll = (): void => {
      const { scrollTop, scrollHeight, clientHeight } = area;
      if (scrollHeight - scrollTop - clientHeight < NEAR) isFollowing.current = true;
      // Only upwards: when the list grows, its end moves away by itself.
      else if (scrollTop < lastTop) isFollowing.current = false;
      lastTop = scrollTop;
    };
    const observer = new ResizeObserver(() => {
      if (isFollowing.current) area.scrollTop = area.scrollHeight;
    });
    observer.observe(content);
    observer.observe(area);
    area.addEventListener("scroll", onScroll, { passive: true });
    return () => {
      observer.disconnect();
      area.removeEventListener("scroll", onScroll);
    };
  }, [scroller]);
  return () => {
    isFollowing.current = true;
    scroller.current?.scrollTo({ top: scroller.current.scrollHeight });
  };
}
