import { flushAll, unsavedWorks } from "./registry";

/** Keeps the window from going while something is unsaved, and saves whenever it is put aside. */
export function guardWindow(): void {
  window.addEventListener("beforeunload", (event) => {
    if (unsavedWorks().length === 0) return;
    flushAll();
    event.preventDefault();
  });
  // In the capture phase: the connection says goodbye to the host on the same event.
  window.addEventListener("pagehide", flushAll, { capture: true });
  document.addEventListener("visibilitychange", () => {
    if (document.visibilityState === "hidden") flushAll();
  });
}
