import { useEffect } from "react";
import { activeTab } from "../tabs/tabs";
import { useTabs } from "../tabs/useTabs";
import { useScreen } from "../workspace/useScreen";

/** Where the user types or reads in a pane, as panes of every kind mark it. */
const PLACES =
  "[tabindex]:is(section, [role=region], [role=document], [role=application]), [contenteditable=true], textarea";
const LOADING_TIME = 1500;
const CONTROLS = "button, a, input, select, [role=separator]";

/** The next look for the place of a pane that is still loading. */
let nextTry = 0;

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
    if (document.activeElement !== before && document.activeElement !== document.body) return;
    const place = placeIn(tabId);
    if (place) place.focus({ preventScroll: true });
    else if (Date.now() < latest) nextTry = requestAnimationFrame(tryIt);
  };
  cancelAnimationFrame(nextTry);
  nextTry = requestAnimationFrame(tryIt);
}

/** Gives the focus to the shown pane when it was in a closed or hidden one, or in what opened the tab. */
export function useLostFocus(): void {
  useEffect(() => {
    const regain = (): void =>
      void requestAnimationFrame(() => {
        const focused = document.activeElement ?? document.body;
        const active = activeTab(useTabs.getState().tabs);
        if (active && (focused === document.body || !focused.checkVisibility())) focusPane(active.id);
      });
    regain();
    const stopTabs = useTabs.subscribe((now, before) => {
      const isOther = activeTab(now.tabs)?.id !== activeTab(before.tabs)?.id;
      if (isOther || now.tabs.length !== before.tabs.length) regain();
    });
    const stopScreen = useScreen.subscribe((now, before) => {
      if (before.isHome && !now.isHome) regain();
    });
    return () => {
      cancelAnimationFrame(nextTry);
      stopTabs();
      stopScreen();
    };
  }, []);
}

/** Saving reaches the shown document from everywhere, finding from the tabs and the explorer. */
export function useDocumentKeys(tabId: string | undefined): void {
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent): void {
      if (event.defaultPrevented || event.altKey || !(event.ctrlKey || event.metaKey)) return;
      const key = event.key.toLowerCase();
      const from = event.target instanceof Element ? event.target : document.body;
      const isSave = key === "s";
      const isFind = key === "f" && (from === document.body || from.closest("[role=tablist], [role=tree]"));
      if (!isSave && !isFind) return;
      // The browser would save the workspace's own page.
      if (isSave) event.preventDefault();
      if (tabId === undefined || useScreen.getState().isHome || from.closest("dialog, [role=tabpanel]"))
        return;
      const isTaken = placeIn(tabId)?.dispatchEvent(new KeyboardEvent(event.type, event)) === false;
      if (isTaken) event.preventDefault();
    }
    window.addEventListener("keydown", onKeyDown);
    return () => window.removeEventListener("keydown", onKeyDown);
  }, [tabId]);
}
