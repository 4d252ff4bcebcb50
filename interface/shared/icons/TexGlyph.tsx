/** The mark of LaTeX documents, drawn in the text's colour. */
export function TexGlyph({ size = 16 }: { size?: number }) {
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 16 16"
      fill="none"
      stroke="currentColor"
      strokeWidth={1.4}
      aria-hidden
    >
      <path d="M1 4h5M3.5 4v6M7 7.2h3M7 12.2h3M7 7.2v5M7 9.7h2.4M11 4l4 6M15 4l-4 6" strokeLinecap="round" />
    </svg>
  );
}
