import type { LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import { classNames } from "../../shared/controls";

/** The bar above a document: what it is at the left, what can be done with it at the right. */
export function PaneHeader({
  icon: Icon,
  accent,
  title,
  children,
}: {
  icon: LucideIcon;
  /** The class of the icon's colour. */
  accent: string;
  title: string;
  children?: ReactNode;
}) {
  return (
    <header className="flex h-10 shrink-0 items-center gap-2 border-b border-hairline bg-paper pr-2 pl-3">
      <Icon size={16} strokeWidth={1.75} aria-hidden className={classNames("shrink-0", accent)} />
      <span className="min-w-0 flex-1 truncate font-medium">{title}</span>
      {children}
    </header>
  );
}
