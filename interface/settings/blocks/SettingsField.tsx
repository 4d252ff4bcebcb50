import type { ReactNode } from "react";

/** One row of a page: what it is on the left, its controls on the right. */
export function SettingsField({
  label,
  hint,
  children,
}: {
  label: string;
  hint?: ReactNode;
  children: ReactNode;
}) {
  return (
    <div role="group" aria-label={label} className="flex gap-x-6 gap-y-2 @max-md:flex-col">
      <div className="w-[150px] shrink-0 @max-md:w-auto">
        <p className="pt-1.5 font-medium">{label}</p>
        {hint && <p className="mt-0.5 text-secondary text-pretty text-faint">{hint}</p>}
      </div>
      <div className="min-w-0 flex-1">{children}</div>
    </div>
  );
}
