import { classNames } from "../../shared/controls";

/** Parts the groups of a bar. */
export function Divider({ className }: { className?: string }) {
  return <span className={classNames("mx-1 h-5 w-px shrink-0 bg-hairline", className)} />;
}
