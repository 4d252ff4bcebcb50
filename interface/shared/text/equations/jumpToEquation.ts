/** Scrolls to the equation with this label and flashes its badge. The latest answer that has one wins. */
export function jumpToEquation(label: string): void {
  const badge = [...document.querySelectorAll(`[data-eq-label="${CSS.escape(label)}"]`)].at(-1);
  if (!badge) return;
  badge.scrollIntoView({ behavior: "smooth", block: "center" });
  badge.animate([{ backgroundColor: "rgb(107 138 120 / 35%)" }, { backgroundColor: "transparent" }], {
    duration: 1400,
  });
}
