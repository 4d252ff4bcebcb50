import type { ComponentProps, ComponentType } from "react";
import { Spinner } from "../status/Spinner";
import { classNames } from "./classNames";
import { whileBusy } from "./whileBusy";

export interface IconButtonProps extends Omit<ComponentProps<"button">, "children"> {
  icon: ComponentType<{ size?: number; strokeWidth?: number; "aria-hidden"?: boolean }>;
  /** The accessible name, shown as the tooltip too. */
  label: string;
  /** For buttons that switch something on and off. */
  pressed?: boolean;
  busy?: boolean;
  small?: boolean;
}

/** A square button that shows only an icon. */
export function IconButton({ icon: Icon, label, pressed, busy, small, className, ...rest }: IconButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      {...whileBusy(busy)}
      aria-label={label}
      aria-pressed={pressed}
      data-tip={label}
      className={classNames(
        "inline-flex shrink-0 items-center justify-center rounded-md text-soft select-none hover:bg-ink/6 hover:text-ink active:bg-ink/10 disabled:opacity-40 aria-pressed:bg-emerald-100 aria-pressed:text-emerald-900",
        small ? "size-6" : "size-8 pointer-coarse:size-10",
        className,
      )}
    >
      {busy ? <Spinner /> : <Icon size={16} strokeWidth={1.75} aria-hidden />}
    </button>
  );
}
