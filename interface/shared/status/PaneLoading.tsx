/*
 * Draws a pulsing placeholder under a label, either as one large block or as seven lines of text.
 * The box is a polite, busy status region, so assistive technology can tell that content is still
 * on its way.
 */
import { classNames } from "../controls/classNames";

/**
 * Percentages that also serve as React keys, so no width may occur twice. The position sets the
 * delay: the last line starts its pulse 6 × 70 = 420 ms late.
 */
const LINE_WIDTHS = [92, 78, 85, 60, 88, 70, 45];

/** Stands in a pane's place while its module loads. */
export function PaneLoading({
  label,
  variant = "pane",
  className,
}: {
  label: string;
  variant?: "pane" | "lines";
  className?: string;
}) {
  return (
    <div
      role="status"
      aria-busy
      aria-live="polite"
      className={classNames("flex h-full min-h-[200px] w-full flex-col gap-4 bg-paper p-6", className)}
    >
      <div className="flex items-center gap-2">
        <span className="h-4 w-1 animate-pulse rounded-full bg-emerald-600" />
        <span className="text-[11px] font-bold tracking-[0.14em] text-faint uppercase">{label}</span>
      </div>
      {variant === "pane" ? (
        <div className="flex-1 animate-pulse rounded-xl bg-desk" />
      ) : (
        <div className="flex flex-col gap-3">
          {LINE_WIDTHS.map((width, index) => (
            <span
              key={width}
              className="h-3 animate-pulse rounded bg-desk"
              style={{ width: `${width}%`, animationDelay: `${index * 70}ms` }}
            />
          ))}
        </div>
      )}
    </div>
  );
}
