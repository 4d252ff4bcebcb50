/*
 * Draws a bar whose filled part is as wide as the value in percent, held between 0 and 100.
 * Without a value, a third of the bar pulses and no current value is announced.
 */
import { classNames } from "../controls/classNames";

/** How far something is; without a value only that it goes on. */
export function Progress({
  label,
  value,
  className,
}: {
  label: string;
  value?: number | null;
  className?: string;
}) {
  // Zero is a known value and gives an empty bar, so this cannot test for truthiness.
  const known = value !== undefined && value !== null;
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={known ? Math.round(value) : undefined}
      className={classNames("h-1 w-full overflow-hidden rounded-full bg-hairline", className)}
    >
      <div
        className={classNames("h-full rounded-full bg-emerald-600", !known && "w-1/3 animate-pulse")}
        style={known ? { width: `${Math.min(100, Math.max(0, value))}%` } : undefined}
      />
    </div>
  );
}
