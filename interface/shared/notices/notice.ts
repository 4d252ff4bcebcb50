/**
 * Shows short messages as toasts in one stack that the whole page shares. The wording of a message
 * is matched against a pattern: a match gives an alert with a red edge and no timer, anything else
 * a status that removes itself. The stack is looked up by its id each time, made on first use, and
 * stays in the page when its toasts are gone.
 */
const FAILURE = /\b(fail|failed|could not|couldn't|cannot|can't|error|refused|unable)\b/i;
const STACK_ID = "quillmar-notice-stack";
const SHOWN_FOR = 6000;
const AFTER_POINTER = 3000;

/** Whether a message reports a failure; such messages stay until they are dismissed. */
export function isFailure(text: string): boolean {
  return FAILURE.test(text);
}

/** Shows a message at the window's bottom right. Its words decide whether it stays. */
export function notice(message: string): void {
  // A null or undefined message that gets past the types becomes empty and is dropped below.
  const text = String(message ?? "");
  if (text === "") return;
  if (!document.body) {
    console.warn("[notice]", text);
    return;
  }
  const failed = isFailure(text);
  const toast = document.createElement("div");
  toast.setAttribute("role", failed ? "alert" : "status");
  toast.className = `pointer-events-auto flex max-w-full items-start gap-3 rounded-lg border border-edge border-l-4 bg-page py-2 pr-2 pl-3 text-control text-ink shadow-lg shadow-ink/10 ${
    failed ? "border-l-red-600" : "border-l-ink"
  }`;
  const words = document.createElement("span");
  words.className = "min-w-0 py-0.5 leading-5 break-words whitespace-pre-wrap";
  // Set as text, so markup in a message is displayed and not interpreted.
  words.textContent = text;
  const dismiss = document.createElement("button");
  dismiss.type = "button";
  dismiss.setAttribute("aria-label", "Dismiss");
  dismiss.className = "size-6 shrink-0 rounded text-soft hover:bg-ink/6 hover:text-ink";
  dismiss.textContent = "×";
  toast.append(words, dismiss);

  let timer: ReturnType<typeof setTimeout> | undefined;
  // Clears the previous timer first, so a toast has one at most. A failure gets none, even when
  // the pointer leaves it.
  const leaveIn = (time: number): void => {
    clearTimeout(timer);
    if (!failed) timer = setTimeout(() => toast.remove(), time);
  };
  dismiss.addEventListener("click", () => {
    clearTimeout(timer);
    toast.remove();
  });
  toast.addEventListener("pointerenter", () => clearTimeout(timer));
  toast.addEventListener("pointerleave", () => leaveIn(AFTER_POINTER));
  leaveIn(SHOWN_FOR);
  const place = stack();
  place.append(toast);
  // Shown anew, it joins the top layer above a dialog that was opened since.
  if (place.matches(":popover-open")) place.hidePopover();
  place.showPopover();
}

function stack(): HTMLElement {
  const existing = document.getElementById(STACK_ID);
  if (existing) return existing;
  const made = document.createElement("div");
  made.id = STACK_ID;
  made.setAttribute("aria-live", "polite");
  // A manual popover is not closed by Escape or by a click elsewhere.
  made.popover = "manual";
  made.className =
    "pointer-events-none fixed inset-auto right-[calc(16px+var(--side-chat,0px))] bottom-4 m-0 overflow-visible border-0 bg-transparent p-0 open:flex w-[min(420px,calc(100vw-32px-var(--side-chat,0px)))] flex-col items-end gap-2";
  // It must be in the document before the caller can show it as a popover.
  document.body.append(made);
  return made;
}
