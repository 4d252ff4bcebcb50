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
        d="M21 29.5c0-6.6 4.7-10.5 11-10.5s11 4 11 9.8c0 7.2-10.8 7.6-10.8 14.2"
        fill="none"
        stroke={ink}
        strokeWidth={isTile ? 4.75 : 5.5}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <circle cx={32.2} cy={51.5} r={isTile ? 3.3 : 3.7} fill={ink} />
      <g transform="rotate(-16 32 16)">
        <path
          d="M26.5 16h11L32 7.5z"
          fill="#34d399"
          stroke="#34d399"
          strokeWidth={2.2}
          strokeLinejoin="round"
        />
        <circle cx={32} cy={7} r={3.1} fill={ink} />
      </g>
    </svg>
  );
}
