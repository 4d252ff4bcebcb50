import type { ReactNode } from "react";
import { SettingsInfoToggle } from "./SettingsInfoToggle";

/** A part of a page under its heading. */
export function SettingsSection({
  title,
  info,
  infoLabel,
  right,
  children,
}: {
  title: string;
  /** Explains the part on request. */
  info?: ReactNode;
  infoLabel?: string;
  /** Controls at the end of the heading's line. */
  right?: ReactNode;
  children?: ReactNode;
}) {
  return (
    <section aria-label={title} className="flex flex-col gap-2">
      <div className="flex min-h-8 flex-wrap items-center gap-x-1 gap-y-2">
        <h4 className="font-semibold">{title}</h4>
        {info && <SettingsInfoToggle label={infoLabel}>{info}</SettingsInfoToggle>}
        {right && <div className="ml-auto flex items-center gap-2">{right}</div>}
      </div>
      {children}
    </section>
  );
}
