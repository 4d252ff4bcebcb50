/**
 * Shows the `data-tip` text of whatever the pointer rests on or the keyboard reaches. One listener for
 * the page: a component a control would cost more than the control itself. With `data-tip-if-cut` it is
 * shown only where the element's own text has no room.
 */

const DELAY = 500;
const GAP = 6;

export function installTooltips(): void {
  const tip = document.createElement("div");
  tip.popover = "manual";
  // Controls carry the same words as their accessible name.
  tip.setAttribute("aria-hidden", "true");
  tip.className =
    "pointer-events-none fixed m-0 max-w-72 rounded-md bg-ink px-2 py-1 text-secondary whitespace-pre-line text-paper shadow-md";
  document.body.append(tip);

  let timer: ReturnType<typeof setTimeout> | undefined;
  let owner: Element | null = null;

  const hide = (): void => {
    clearTimeout(timer);
    owner = null;
    if (tip.matches(":popover-open")) tip.hidePopover();
  };
  const show = (target: Element): void => {
    const text = target.getAttribute("data-tip");
    if (!text || !target.isConnected) return;
    if (target.hasAttribute("data-tip-if-cut") && target.scrollWidth <= target.clientWidth) return;
    // Inside a modal dialog only the dialog's own elements are above it; the popover joins the top layer last.
    tip.textContent = text;
    tip.showPopover();
    const box = target.getBoundingClientRect();
    const own = tip.getBoundingClientRect();
    const below = box.bottom + GAP + own.height <= window.innerHeight;
    const left = Math.min(
      Math.max(4, box.left + box.width / 2 - own.width / 2),
      window.innerWidth - own.width - 4,
    );
    tip.style.left = `${left}px`;
    tip.style.top = `${below ? box.bottom + GAP : box.top - GAP - own.height}px`;
  };
  const consider = (event: Event, delay: number): void => {
    const target = event.target instanceof Element ? event.target.closest("[data-tip]") : null;
    if (target === owner) return;
    hide();
    owner = target;
    if (target) timer = setTimeout(() => show(target), delay);
  };

  document.addEventListener("pointerover", (event) => {
    if (event.pointerType !== "touch") consider(event, DELAY);
  });
  document.addEventListener("focusin", (event) => {
    if (event.target instanceof Element && event.target.matches(":focus-visible")) consider(event, DELAY);
  });
  document.addEventListener("focusout", hide);
  document.addEventListener("pointerdown", hide, true);
  document.addEventListener("keydown", hide, true);
  document.addEventListener("scroll", hide, true);
}
