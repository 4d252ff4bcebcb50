import { useEffect, useRef, type RefObject } from "react";

/** This near to its end, a list counts as standing there. */
const NEAR = 48;
/** A scroll this soon after the user's hand is the user's; the list's own corrections scroll too. */
const HAND = 400;
const HAND_EVENTS = ["wheel", "touchmove", "pointerdown", "keydown"] as const;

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
    let lastHand = -Infinity;
    const onHand = (): void => {
      lastHand = performance.now();
    };
    const onScroll = (): void => {
      const { scrollTop, scrollHeight, clientHeight } = area;
      const isUp = scrollTop < lastTop;
      lastTop = scrollTop;
      if (performance.now() - lastHand > HAND) return;
      if (isUp) onHand();
      isFollowing.current = scrollHeight - scrollTop - clientHeight < NEAR || (isFollowing.current && !isUp);
    };
    const observer = new ResizeObserver(() => {
      if (isFollowing.current) area.scrollTop = area.scrollHeight;
    });
    observer.observe(content);
    observer.observe(area);
    for (const name of HAND_EVENTS) area.addEventListener(name, onHand, { passive: true });
    area.addEventListener("scroll", onScroll, { passive: true });
    return () => {
      observer.disconnect();
      for (const name of HAND_EVENTS) area.removeEventListener(name, onHand);
      area.removeEventListener("scroll", onScroll);
    };
  }, [scroller]);
  return () => {
    isFollowing.current = true;
    scroller.current?.scrollTo({ top: scroller.current.scrollHeight });
  };
}
