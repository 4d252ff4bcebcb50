import { useEffect } from "react";

/** Where the user types or reads in a pane, as panes of every kind mark it. */
const PLACES = "[tabindex]:is(section, [role]), [contenteditable=true], textarea";
const LOADING_TIME = 1500;
const CONTROLS = "button, a, input, select, [role=toolbar]";

/** Where the focus was last in each pane, apart from its controls. */
const lastPlaces = new WeakMap<Element, HTMLElement>();

export function paneElementId(tabId: string): string {
  return `pane-${tabId}`;
}

export function keepPlace(event: React.FocusEvent): void {
  const place = event.target;
  if (place instanceof HTMLElement && !place.closest(CONTROLS)) lastPlaces.set(event.currentTarget, place);
}

function placeIn(tabId: string): HTMLElement | null {
  const pane = document.getElementById(paneElementId(tabId));
  const last = pane && lastPlaces.get(pane);
  return last && pane.contains(last) ? last : (pane?.querySelector<HTMLElement>(PLACES) ?? null);
}

/** Puts the focus where it last was in a tab's pane, so that the user can go on at once. */
export function focusPane(tabId: string): void {
  const before = document.activeElement;
  const latest = Date.now() + LOADING_TIME;
  // A pane that is still loading has no place yet. The user may have gone elsewhere meanwhile.
  const tryIt = (): void => {
    if (document.activeElement !== before) return;
    const place = placeIn(tabId);
    if (place) place.focus({ preventScroll: true });
    else if (Date.now() < latest) setTimeout(tryIt, 50);
  };
  requestAnimationFrame(tryIt);
}

/** Saving and finding reach the shown document from the tabs, the explorer and the assistant too. */
export function useDocumentKeys(tabId: string | undefined): void {
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent): void {
      if (event.defaultPrevented || event.altKey || !(event.ctrlKey || event.metaKey)) return;
      const key = event.key.toLowerCase();
      const from = event.target instanceof Element ? event.target : document.body;
      const isSave = key === "s";
      if (!isSave && (key !== "f" || from.closest("input, textarea"))) return;
      // The browser would save the workspace's own page.
      if (isSave) event.preventDefault();
      if (tabId === undefined || from.closest("dialog, [role=tabpanel]")) return;
      const isTaken = placeIn(tabId)?.dispatchEvent(new KeyboardEvent(event.type, event)) === false;
      if (isTaken) event.preventDefault();
    }
    window.addEventListener("keydown", onKeyDown);
    return () => window.removeEventListener("keydown", onKeyDown);
  }, [tabId]);
}
