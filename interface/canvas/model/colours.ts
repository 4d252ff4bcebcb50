/** "#rrggbb" of a hue in degrees and a saturation and value in percent. */
export function hsvToHex(hue: number, saturation: number, value: number): string {
  const s = saturation / 100;
  const v = value / 100;
  // The second remainder brings negative hues into range: -30 becomes 330, which is 5.5 turns of
  // 60 degrees.
  const turn = (((hue % 360) + 360) % 360) / 60;
  const sector = Math.floor(turn);
  const fraction = turn - sector;
  const p = v * (1 - s);
  const q = v * (1 - fraction * s);
  const t = v * (1 - (1 - fraction) * s);
  // Each sector has its own order of channels. Hue 210 at full saturation and value gives sector 3
  // and fraction 0.5, so [0, 0.5, 1] and "#0080ff".
  const channels = [
    [v, t, p],
    [q, v, p],
    [p, v, t],
    [p, q, v],
    [t, p, v],
    [v, p, q],
  ][sector] ?? [v, t, p];
  return `#${channels
    .map((part) =>
      Math.round(part * 255)
        .toString(16)
        .padStart(2, "0"),
    )
    .join("")}`;
}

/**
 * Each row splits into ten colours, and the "#" is added here.
 */
export const colourGrid: string[][] = [
  "ffffff f1f5f9 e2e8f0 cbd5e1 94a3b8 64748b 475569 334155 1e293b 0f172a",
  "1e1b4b 172554 082f49 064e3b 14532d 365314 713f12 7c2d12 7f1d1d 581c87",
  "3730a3 1e40af 0284c7 0d9488 16a34a 65a30d ca8a04 ea580c dc2626 9333ea",
  "4f46e5 2563eb 06b6d4 10b981 22c55e 84cc16 eab308 f97316 ef4444 a855f7",
  "6366f1 3b82f6 22d3ee 34d399 4ade80 a3e635 facc15 fb923c f87171 c084fc",
  "818cf8 60a5fa 67e8f9 6ee7b7 86efac bef264 fde047 fdba74 fca5a5 e9d5ff",
  "c7d2fe bfdbfe a5f3fc a7f3d0 bbf7d0 d9f99d fef08a fed7aa fecaca f3e8ff",
].map((row) => row.split(" ").map((colour) => `#${colour}`));

export const defaultFavouriteColours = [
  "#0f172a",
  "#2563eb",
  "#dc2626",
  "#16a34a",
  "#ca8a04",
  "#9333ea",
  "#ea580c",
  "#06b6d4",
];

const MOST_FAVOURITES = 12;

/** The newest comes first and the oldest leaves. */
export function withFavourite(favourites: string[], colour: string): string[] {
  // A colour that is already there keeps its place, and the same array comes back. The comparison
  // is exact, so "#FFFFFF" and "#ffffff" count as two. With twelve stored, a new one pushes out
  // the last.
  return favourites.includes(colour) ? favourites : [colour, ...favourites].slice(0, MOST_FAVOURITES);
}
