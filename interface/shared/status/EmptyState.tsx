/*
 * Centres a title in the free space, with an icon, a text and a row of actions where they are
 * given. The tone changes two things together: "problem" turns the icon red and makes the box an
 * alert, which screen readers announce, while "calm" leaves it without a role.
 */
import type { LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import { classNames } from "../controls/classNames";

/** Says what belongs in an empty place, or why something cannot be shown, and offers the next step. */
export function EmptyState({
  icon: Icon,
  title,
  children,
  actions,
  tone = "calm",
}: {
  /**
   * Renamed to `Icon` above, because JSX takes a lower-case name for an HTML tag.
   */
  icon?: LucideIcon;
  title: string;
  children?: ReactNode;
  actions?: ReactNode;
  tone?: "calm" | "problem";
}) {
  return (
    <div
      role={tone === "problem" ? "alert" : undefined}
      className="flex h-full min-h-40 flex-col items-center justify-center gap-2 p-6 text-center"
    >
      {Icon && (
        <Icon
          size={28}
          strokeWidth={1.25}
          aria-hidden
          className={classNames("mb-1", tone === "problem" ? "text-red-700" : "text-faint")}
        />
      )}
      <h2 className="text-[15px] font-medium text-balance">{title}</h2>
      {children && <div className="max-w-sm text-control text-pretty text-soft">{children}</div>}
      {actions && <div className="mt-2 flex flex-wrap justify-center gap-2">{actions}</div>}
    </div>
  );
}
