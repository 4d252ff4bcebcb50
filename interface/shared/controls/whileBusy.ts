import type { ComponentProps } from "react";

const BUSY: ComponentProps<"button"> = {
  "aria-busy": true,
  "aria-disabled": true,
  onClick: (event) => event.preventDefault(),
  // A menu would open with them.
  onPointerDown: undefined,
  onKeyDown: undefined,
};

/**
 * What a button gets while its action goes on. It cannot be pressed again and keeps the focus, which a
 * disabled one would lose together with the keys of the panel around it.
 */
export function whileBusy(busy: boolean | undefined): ComponentProps<"button"> {
  return busy ? BUSY : {};
}
