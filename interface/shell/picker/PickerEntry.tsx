import type { ReactNode } from "react";
import { classNames } from "../../shared/controls";

/** A line of the picker with a glyph, a name and a word about it. */
export function PickerEntry({
  glyph,
  chip,
  label,
  about,
  end,
  className,
  onClick,
}: {
  glyph: ReactNode;
  /** Classes of the glyph's ground. */
  chip: string;
  label: string;
  about?: string;
  end?: ReactNode;
  className?: string;
  onClick(): void;
}) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={classNames(
        "group flex w-full items-center gap-2.5 rounded-md px-2 py-1.5 text-left",
        className ?? "hover:bg-ink/5",
      )}
    >
      <span
        aria-hidden
        className={classNames("flex size-7 shrink-0 items-center justify-center rounded-md", chip)}
      >
        {glyph}
      </span>
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">{label}</span>
        {about && <span className="block truncate text-secondary text-faint">{about}</span>}
      </span>
      {end}
    </button>
  );
}
