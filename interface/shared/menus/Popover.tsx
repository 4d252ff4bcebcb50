import { Popover as Radix } from "radix-ui";
import { useState, type ReactElement, type ReactNode } from "react";
import { classNames } from "../controls/classNames";

/** A small panel beside the button that opens it. Closes on Escape and on a press outside. */
export function Popover({
  label,
  trigger,
  children,
  open,
  onOpenChange,
  align = "start",
  side,
  className,
  onEscape,
  onClosed,
}: {
  label: string;
  trigger: ReactElement;
  /** A function gets a way to close the panel. */
  children: ReactNode | ((close: () => void) => ReactNode);
  open?: boolean;
  onOpenChange?(open: boolean): void;
  align?: "start" | "center" | "end";
  side?: "top" | "bottom" | "left" | "right";
  /** Replaces the panel's width and padding. */
  className?: string;
  /** Asked before Escape closes the panel; true when it did something else. */
  onEscape?(): boolean;
  /** Called in place of giving the focus back to the button, unless the user has pressed elsewhere. */
  onClosed?(): void;
}) {
  const [ownOpen, setOwnOpen] = useState(false);
  const change = (next: boolean): void => {
    setOwnOpen(next);
    onOpenChange?.(next);
  };
  return (
    <Radix.Root open={open ?? ownOpen} onOpenChange={change}>
      <Radix.Trigger asChild>{trigger}</Radix.Trigger>
      <Radix.Portal>
        <Radix.Content
          aria-label={label}
          align={align}
          side={side}
          sideOffset={4}
          collisionPadding={8}
          onCloseAutoFocus={(event) => {
            if (!onClosed) return;
            event.preventDefault();
            // A press outside has given the focus to something else by then.
            if (document.activeElement === document.body) onClosed();
          }}
          onEscapeKeyDown={(event) => onEscape?.() && event.preventDefault()}
          className={classNames(
            "z-50 max-h-(--radix-popper-available-height) overflow-y-auto rounded-lg border border-edge bg-page text-control text-ink shadow-lg shadow-ink/10 outline-none",
            className ?? "w-72 p-3",
          )}
        >
          {typeof children === "function" ? children(() => change(false)) : children}
        </Radix.Content>
      </Radix.Portal>
    </Radix.Root>
  );
}
