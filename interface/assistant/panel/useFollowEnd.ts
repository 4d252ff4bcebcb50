import { useEffect, useMemo, useRef, type RefObject } from "react";

/** This near to its end, a list counts as standing there. */
const NEAR = 48;
/** A scroll this soon after the user's hand is the user's; the list's own corrections scroll too. */
const HAND = 400;
const HAND_EVENTS = ["wheel", "touchmove", "pointerdown", "keydown"] as const;

interface EndFollower {
  /** Goes to the end, and follows it again. */
  goToEnd(): void;
  /**
   * Stays at the end when the list has changed its height. To be called by what changes it: an observer
   * of the whole list would hear of it a frame late.
   */
  stay(): void;
}

/** Keeps a growing list at its end, unless the user scrolled up to read. `foot` is what stands below the list. */
export function useFollowEnd(
  scroller: RefObject<HTMLElement | null>,
  foot: RefObject<HTMLElement | null>,
): EndFollower {
  const isFollowing = useRef(true);
  const follower = useMemo((): EndFollower => {
    const stay = (): void => {
      const area = scroller.current;
      if (area && isFollowing.current) area.scrollTo({ top: area.scrollHeight });
    };
    return {
      stay,
      goToEnd() {
        isFollowing.current = true;
        stay();
      },
    };
  }, [scroller]);
  useEffect(() => {
    const area = scroller.current;
    if (!area) return;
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
    const observer = new ResizeObserver(follower.stay);
    observer.observe(area);
    if (foot.current) observer.observe(foot.current);
    for (const name of HAND_EVENTS) area.addEventListener(name, onHand, { passive: true });
    area.addEventListener("scroll", onScroll, { passive: true });
    return () => {
      observer.disconnect();
      for (const name of HAND_EVENTS) area.removeEventListener(name, onHand);
      area.removeEventListener("scroll", onScroll);
    };
  }, [scroller, foot, follower]);
  return follower;
}
