import { Check, Copy, X, type LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import { accentPalette, type AccentName } from "../../accents/accents";
import { Button, classNames } from "../../controls";
import { useAsyncAction, type ActionResult } from "../../notices";

interface ToolbarButtonProps {
  icon: LucideIcon;
  /** Hidden where the nearest `@container` is narrow; without one the button is a square. */
  label?: string;
  /** Says what the button does; its name where there is no label. */
  title: string;
  onClick(): void;
  active?: boolean;
  busy?: boolean;
  disabled?: boolean;
  accent?: AccentName;
}

/** A button of a pane's toolbar. */
export function ToolbarButton({ label, title, active, accent = "sky", ...rest }: ToolbarButtonProps) {
  return (
    <Button
      {...rest}
      look={active ? "bare" : label ? "outline" : "quiet"}
      aria-label={label ?? title}
      aria-pressed={active}
      data-tip={title}
      className={classNames(
        label ? "@max-4xl:w-8 @max-4xl:px-0" : "w-8 px-0!",
        active ? `border ${accentPalette[accent].soft}` : "@max-4xl:border-transparent",
      )}
    >
      {label && <span className="@max-4xl:hidden">{label}</span>}
    </Button>
  );
}

/** The one main action of a toolbar. */
export function PrimaryButton({
  label,
  title,
  accent = "sky",
  ...rest
}: Omit<ToolbarButtonProps, "active" | "label"> & { label: string }) {
  return (
    <Button {...rest} look="bare" data-tip={title} className={accentPalette[accent].solid}>
      {label}
    </Button>
  );
}

const TONES = {
  ok: "bg-emerald-50 text-emerald-800",
  error: "bg-rose-50 text-rose-800",
  warn: "bg-amber-50 text-amber-800",
  info: "bg-slate-100 text-slate-700",
};

/** A word or a short sentence about the document's state. */
export function StatusChip({
  tone,
  icon: Icon,
  title,
  children,
}: {
  tone: keyof typeof TONES;
  icon?: LucideIcon;
  title?: string;
  children: ReactNode;
}) {
  return (
    <span
      role={tone === "error" ? "alert" : "status"}
      data-tip={title}
      className={classNames(
        "inline-flex h-6 max-w-[260px] min-w-0 items-center gap-1 rounded-md px-2 text-secondary",
        TONES[tone],
        // A long error gives way to the buttons beside it, a word does not.
        tone !== "error" && "shrink-0",
      )}
    >
      {Icon && <Icon size={14} aria-hidden className="shrink-0" />}
      <span className="truncate">{children}</span>
    </span>
  );
}

/** Copies something and tells whether that worked. */
export function CopyButton({
  onCopy,
  title,
  label = "Copy",
  accent,
  disabled,
}: {
  onCopy(): Promise<ActionResult>;
  title: string;
  label?: string;
  accent?: AccentName;
  disabled?: boolean;
}) {
  const { state, error, run } = useAsyncAction(onCopy);
  const look = {
    idle: { icon: Copy, label, title },
    busy: { icon: Copy, label, title },
    done: { icon: CopiedMark, label: "Copied", title },
    failed: { icon: FailedMark, label: "Failed", title: `Could not copy${error ? `: ${error}` : ""}` },
  }[state];
  return (
    <ToolbarButton
      {...look}
      accent={accent}
      busy={state === "busy"}
      disabled={disabled}
      onClick={() => void run()}
    />
  );
}

const CopiedMark = ((props) => <Check {...props} className="text-emerald-600" />) as LucideIcon;
const FailedMark = ((props) => <X {...props} className="text-rose-600" />) as LucideIcon;
