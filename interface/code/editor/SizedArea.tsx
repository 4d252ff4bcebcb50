import { useState, type ReactNode } from "react";
import { classNames } from "../../shared/controls";
import { Splitter } from "../../shared/editor";

interface SizedAreaProps {
  /** "x" for an area on the right, "y" for one at the bottom. */
  axis: "x" | "y";
  label: string;
  start: number;
  least: number;
  most: number;
  className?: string;
  children: ReactNode;
}

/**
 * An area beside the text, as large as the user makes it and the text leaves room for. It keeps its size while
 * it has nothing to show.
 */
export function SizedArea({ axis, label, start, least, most, className, children }: SizedAreaProps) {
  const [size, setSize] = useState(start);
  if (!children) return null;
  return (
    <>
      <Splitter
        axis={axis}
        label={label}
        onDrag={(delta) => setSize((now) => Math.min(most, Math.max(least, now - delta)))}
      />
      <div style={{ flexBasis: size }} className={classNames("min-h-24 min-w-0", className)}>
        {children}
      </div>
    </>
  );
}
