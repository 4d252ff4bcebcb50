/** Says that the host does not answer. Built without components: it must work when nothing else does. */
let bar: HTMLElement | null = null;

export function showAway(away: boolean): void {
  if (away === (bar !== null)) return;
  const { style } = document.body;
  if (!away) {
    bar?.remove();
    bar = null;
    style.paddingTop = "";
    return;
  }
  bar = document.createElement("div");
  bar.setAttribute("role", "status");
  bar.className =
    "fixed inset-x-0 top-0 z-[100] bg-amber-100 px-4 py-2 text-center text-[13px] text-balance text-amber-950";
  bar.textContent =
    "Quillmar's host is not running. Start it again with npm start. What you type meanwhile is kept, and everything goes on from here.";
  document.body.append(bar);
  // The interface moves down: its tabs stay in reach.
  style.paddingTop = `${bar.offsetHeight}px`;
}
