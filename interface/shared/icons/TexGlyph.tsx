/** The TeX logo, set in the text's colour. */
export function TexGlyph({ size = 16, className = "" }: { size?: number; className?: string }) {
  // Offsets are in em, so the lowered E and the tight spacing scale with the size: 16 gives 13.6
  // pixel letters and an E about 1.9 pixels down.
  return (
    <span
      aria-hidden
      className={`inline-flex items-center justify-center font-serif leading-none font-bold select-none ${className}`}
      style={{ height: size, fontSize: size * 0.85 }}
    >
      <span style={{ transform: "translateY(-0.1em)" }}>T</span>
      <span style={{ transform: "translateY(0.14em)", margin: "0 -0.125em 0 -0.1667em" }}>E</span>
      <span style={{ transform: "translateY(-0.1em)" }}>X</span>
    </span>
  );
}
