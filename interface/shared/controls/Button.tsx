import type { LucideIcon } from "lucide-react";
import type { ComponentProps, ReactNode } from "react";
import { Spinner } from "../status/Spinner";
import { classNames } from "./classNames";
import { whileBusy } from "./whileBusy";

type ButtonLook = "solid" | "outline" | "quiet" | "danger" | "bare";

const LOOKS: Record<ButtonLook, string> = {
  solid: "bg-emerald-700 text-white hover:bg-emerald-800 active:bg-emerald-900",
  outline: "border border-edge bg-page hover:border-faint hover:bg-paper active:bg-desk",
  quiet: "text-soft hover:bg-ink/6 hover:text-ink active:bg-ink/10",
  danger: "bg-red-700 text-white hover:bg-red-800 active:bg-red-900",
  // Its colours come with `className`, such as those of a pane's accent.
  bare: "",
};

export interface ButtonProps extends ComponentProps<"button"> {
  look?: ButtonLook;
  icon?: LucideIcon;
  /** Shows that the action goes on; the button cannot be pressed again meanwhile. */
  busy?: boolean;
  small?: boolean;
  children?: ReactNode;
}

/** A button with a label. One solid button at most stands in a place. */
export function Button({
  look = "outline",
  icon: Icon,
  busy,
  small,
  children,
  className,
  ...rest
}: ButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      {...whileBusy(busy)}
      className={classNames(
        "inline-flex shrink-0 items-center justify-center gap-1.5 rounded-md font-medium whitespace-nowrap select-none disabled:opacity-45 aria-busy:opacity-80",
        small ? "h-7 px-2 text-secondary" : "h-8 px-3 text-control",
        LOOKS[look],
        className,
      )}
    >
      {busy ? <Spinner /> : Icon && <Icon size={16} strokeWidth={1.75} aria-hidden />}
      {children}
    </button>
  );
}
