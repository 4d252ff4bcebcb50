/** What ink of a colour means when a page is read. */
export type InkRole = "body" | "emphasis" | "subheading" | "note" | "ask";

/** One of the five pens. */
export interface PenSlot {
  /**
   * Comes from the default pen at the same position, so the pen "black" keeps its id whatever
   * colour it is given.
   */
  id: string;
  /** The colour, in lower case. */
  value: string;
  role: InkRole;
  label: string;
}

/**
 * The tolerance is the greatest distance in hue, in degrees, at which other ink still counts as
 * the role. It is 0 for the two roles that classifyInkRole leaves out of its search by hue. The
 * editor offers the roles in this order.
 */
export const inkRoleTable: { role: InkRole; label: string; hint: string; tolerance: number }[] = [
  {
    role: "body",
    label: "Body text",
    hint: "Ordinary prose and equations. Everything unrecognised falls back to this.",
    tolerance: 0,
  },
  {
    role: "emphasis",
    label: "Bold",
    hint: "\\textbf — emphasis inside a sentence. Sections come from cell names, not ink.",
    tolerance: 30,
  },
  {
    role: "note",
    label: "Note to the AI",
    hint: "An instruction to the transcriber. Never typeset into the paper.",
    tolerance: 16,
  },
  {
    role: "subheading",
    label: "Subsection",
    hint: "On its own line → a heading one level under the cell you are writing in.",
    tolerance: 26,
  },
  {
    role: "ask",
    label: "Ask the AI",
    hint: "Write a question or mark what it is about, then press Ask. Erased once sent; never in the paper.",
    tolerance: 0,
  },
];

/**
 * The order counts, because a stored entry is matched to its pen by position. The colours must
 * differ from each other, so that a free one can be found for a pen that repeats another's.
 */
export const defaultPens: readonly PenSlot[] = [
  { id: "black", value: "#1c2536", role: "body", label: "Black" },
  { id: "blue", value: "#1b4f9c", role: "emphasis", label: "Blue" },
  { id: "red", value: "#b4232a", role: "note", label: "Red" },
  { id: "green", value: "#1f7a3d", role: "subheading", label: "Green" },
  { id: "violet", value: "#7c3aed", role: "ask", label: "Violet" },
];

/** The colours in which ink is drawn for those who read it by its role. */
export const inkRolePrintColours: Record<InkRole, string> = {
  body: "#000000",
  emphasis: "#0b39c4",
  subheading: "#0a8f36",
  note: "#d40000",
  ask: "#7c3aed",
};

type Rgb = { r: number; g: number; b: number };

/**
 * Takes three or six hex digits, with or without "#", and the whole-number channels of rgb() or
 * rgba(), whose alpha is ignored. Channels are not clamped to 255. Anything else gives null.
 */
export function parseInkColour(text: unknown): Rgb | null {
  const colour = String(text ?? "").trim();
  const channels = /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)/i.exec(colour);
  if (channels) return { r: Number(channels[1]), g: Number(channels[2]), b: Number(channels[3]) };
  // Doubles each of three digits, so "abc" becomes "aabbcc". Other lengths pass through unchanged
  // and fail the next test.
  const hex = colour.replace(/^#/, "").replace(/^([0-9a-f])([0-9a-f])([0-9a-f])$/i, "$1$1$2$2$3$3");
  if (!/^[0-9a-f]{6}$/i.test(hex)) return null;
  const value = Number.parseInt(hex, 16);
  // "1b4f9c" gives 27, 79 and 156.
  return { r: value >> 16, g: (value >> 8) & 255, b: value & 255 };
}

/** Five sound pens from whatever was stored. No two of them have one colour. */
export function normalizeInkSlots(input: unknown): PenSlot[] {
  // Anything but an array counts as empty and yields the default pens. Entries past the fifth are
  // dropped.
  const entries = Array.isArray(input) ? (input as Partial<PenSlot>[]) : [];
  const slots: PenSlot[] = [];
  const isTaken = (colour: string): boolean => slots.some((slot) => slot.value === colour);
  for (const [index, pen] of defaultPens.entries()) {
    const entry = entries[index] ?? {};
    let value = parseInkColour(entry.value) ? String(entry.value).trim().toLowerCase() : pen.value;
    // Defaults can be taken too: if pen 1 was stored as "#1b4f9c" and pen 2 is missing, pen 2 gets
    // "#1c2536". At most four colours are in use here, so one of the five is free.
    if (isTaken(value)) value = defaultPens.find((other) => !isTaken(other.value))?.value ?? pen.value;
    const role = inkRoleTable.find((known) => known.role === entry.role)?.role ?? pen.role;
    const label = typeof entry.label === "string" ? entry.label.trim() : "";
    slots.push({ id: pen.id, value, role, label: label || pen.label });
  }
  return slots;
}

/** The role of a colour: its pen's own, else that of the pen with the nearest hue, else body text. */
export function classifyInkRole(colour: string, slots: readonly PenSlot[]): InkRole {
  // Comes before the tests of hue, which would turn a dark, grey or "ask" pen's own ink into body
  // text.
  const exact = slots.find((slot) => slot.value === colour.trim().toLowerCase());
  if (exact) return exact.role;
  const parsed = parseInkColour(colour);
  if (!parsed) return "body";
  const { hue, saturation, lightness } = hslOf(parsed);
  // Greyish, very dark and very light ink has too little hue to be matched by it.
  if (saturation < 0.45 || lightness < 0.18 || lightness > 0.8) return "body";
  let nearest: { role: InkRole; distance: number } | null = null;
  for (const slot of slots) {
    const pen = parseInkColour(slot.value);
    if (!pen || slot.role === "body" || slot.role === "ask") continue;
    const apart = Math.abs(hslOf(pen).hue - hue);
    // Hue is a circle: 357 and 0 are 3 degrees apart, not 357.
    const distance = Math.min(apart, 360 - apart);
    const tolerance = inkRoleTable.find((known) => known.role === slot.role)?.tolerance ?? 0;
    // At equal distance the earlier pen wins.
    if (distance <= tolerance && (!nearest || distance < nearest.distance))
      nearest = { role: slot.role, distance };
  }
  return nearest?.role ?? "body";
}

/** Pens whose colour an earlier pen has already; their roles could never be drawn. */
export function findDuplicateInkColours(slots: readonly PenSlot[]): { index: number; firstIndex: number }[] {
  const colours = slots.map((slot) => slot.value.trim().toLowerCase());
  return colours.flatMap((colour, index) => {
    // The first pen of that colour, so with three alike both later ones point to it.
    const firstIndex = colours.indexOf(colour);
    return colour !== "" && firstIndex < index ? [{ index, firstIndex }] : [];
  });
}

function hslOf({ r, g, b }: Rgb): { hue: number; saturation: number; lightness: number } {
  const [red, green, blue] = [r / 255, g / 255, b / 255];
  const most = Math.max(red, green, blue);
  const least = Math.min(red, green, blue);
  const range = most - least;
  const lightness = (most + least) / 2;
  // Grey has no hue, and black or white would divide by zero below.
  if (range < 1e-6) return { hue: 0, saturation: 0, lightness };
  const saturation = range / (1 - Math.abs(2 * lightness - 1));
  const sector =
    most === red
      ? (green - blue) / range
      : most === green
        ? (blue - red) / range + 2
        : (red - green) / range + 4;
  // The sector is negative for reds that lean to blue: "#b4232a" gives about -0.05, thus -3
  // degrees, which becomes 357.
  return { hue: (sector * 60 + 360) % 360, saturation, lightness };
}
