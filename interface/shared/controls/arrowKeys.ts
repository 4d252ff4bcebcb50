import type { KeyboardEvent } from "react";

/**
 * Lets the up and down arrows walk through the elements that `selector` finds in the list, stopping at
 * its ends. From outside of them, the first arrow goes to the first one.
 */
export function walkWithArrows(event: KeyboardEvent<HTMLElement>, selector: string): void {
  const step = event.key === "ArrowDown" ? 1 : event.key === "ArrowUp" ? -1 : 0;
  if (step === 0 || event.defaultPrevented) return;
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>(selector)];
  const present = items.findIndex((item) => item.contains(document.activeElement));
  const next = present === -1 ? items[0] : items[Math.min(items.length - 1, Math.max(0, present + step))];
  if (!next) return;
  event.preventDefault();
  next.focus();
}
