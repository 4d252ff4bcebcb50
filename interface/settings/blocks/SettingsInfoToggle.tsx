import { Info } from "lucide-react";
import { useId, useState, type ReactNode } from "react";

/**
 * A button that explains the line it stands in. The line is a wrapping flex box, of which the explanation
 * takes the next row.
 */
export function SettingsInfoToggle({
  label = "What this does",
  children,
}: {
  label?: string;
  children: ReactNode;
}) {
  const id = useId();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        aria-label={label}
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        data-tip={label}
        onClick={() => setIsOpen(!isOpen)}
        className="grid size-6 shrink-0 place-items-center rounded-full text-faint hover:bg-ink/6 hover:text-ink aria-expanded:text-emerald-800"
      >
        <Info size={14} strokeWidth={1.75} aria-hidden />
      </button>
      {isOpen && (
        <div
          id={id}
          className="order-last flex basis-full flex-col gap-2 rounded-md bg-desk px-3 py-2 text-secondary leading-[18px] text-soft"
        >
          {children}
        </div>
      )}
    </>
  );
}
