/*
 * Draws the mark as inline SVG, either bare in the colour of the text around it or in light ink on
 * a dark rounded tile.
 */
import { classNames } from "../controls/classNames";

/** The application's mark. With a title it is announced as an image, else it is decoration. */
export function AppLogo({
  size = 16,
  variant = "bare",
  title,
  className,
}: {
  size?: number;
  variant?: "bare" | "tile";
  title?: string;
  className?: string;
}) {
  const isTile = variant === "tile";
  const ink = isTile ? "#faf9f6" : "currentColor";
  // Both variants share one drawing. The bare one has no tile to show, so its view box is cropped
  // to 54 units and the mark fills more of the same size: at 16 pixels its 5.5 stroke comes out
  // about 1.6 pixels wide, the tile's 4.75 about 1.2.
  return (
    <svg
      width={size}
      height={size}
      viewBox={isTile ? "0 0 64 64" : "5 2 54 54"}
      role={title ? "img" : undefined}
      aria-label={title}
      aria-hidden={title ? undefined : true}
      className={classNames("shrink-0", className)}
    >
      {isTile && <rect width={64} height={64} rx={14} fill="#1b1917" />}
      <path
        d="M21 31.5C21 25.6 25.8 22 32 22s11 3.7 11 9.4c0 6.2-11 5-11 10.6"
        fill="none"
        stroke={ink}
        strokeWidth={isTile ? 4.75 : 5.5}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <circle cx={32} cy={52} r={isTile ? 3.3 : 3.7} fill={ink} />
      <g transform="rotate(-16 32 19)">
        <path
          d="M22 19h20L32 5.5z"
          fill="#34d399"
          stroke="#34d399"
          strokeWidth={2.2}
          strokeLinejoin="round"
        />
        <circle cx={32} cy={5.5} r={3.1} fill={ink} />
      </g>
    </svg>
  );
}
