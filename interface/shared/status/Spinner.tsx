/*
 * Draws a turning circle, hidden from screen readers and still under reduced motion.
 */
import { LoaderCircle } from "lucide-react";

export function Spinner({ size = 16 }: { size?: number }) {
  return (
    <LoaderCircle
      size={size}
      strokeWidth={1.75}
      aria-hidden
      className="animate-spin motion-reduce:animate-none"
    />
  );
}
