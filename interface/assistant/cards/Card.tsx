/*
 * Gives the cards one shared frame: a header with icon, title, optional hint and an `aside` slot,
 * above an optional body. `CardStatus` is the coloured line that a card can place in that body.
 */
import type { LucideIcon } from "lucide-react";
import type { ReactNode } from "react";

/** The frame of what an answer carries besides its text. */
export function Card({
  icon: Icon,
  title,
  hint,
  aside,
  children,
}: {
  icon: LucideIcon;
  title: string;
  hint?: string;
  /** At the right end of the header. */
  aside?: ReactNode;
  /**
   * A lone false, as a folded `CodeBlockCard` passes, leaves out the body and its border. Several
   * children arrive as an array, which counts as present even if each is false.
   */
  children?: ReactNode;
}) {
  return (
    <section aria-label={title} className="overflow-hidden rounded-lg border border-hairline bg-page">
      <header className="flex min-h-9 items-center gap-2 px-3 py-1.5">
        <Icon size={16} strokeWidth={1.75} aria-hidden className="shrink-0 text-soft" />
        <div className="min-w-0 flex-1">
          <h3 className="truncate font-medium" title={title}>
            {title}
          </h3>
          {hint && <p className="text-secondary text-faint">{hint}</p>}
        </div>
        {aside}
      </header>
      {children && <div className="border-t border-hairline p-3">{children}</div>}
    </section>
  );
}

/** One line that says how something stands. */
export function CardStatus({
  icon: Icon,
  tone,
  children,
}: {
  icon: LucideIcon;
  /**
   * Picks the colour only; the icon comes from the caller.
   */
  tone: "good" | "bad";
  children: string;
}) {
  return (
    <p className={`flex items-center gap-1.5 ${tone === "good" ? "text-emerald-700" : "text-red-700"}`}>
      <Icon size={14} aria-hidden />
      {children}
    </p>
  );
}
