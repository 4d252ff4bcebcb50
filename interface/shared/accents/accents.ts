/**
 * Maps a kind of tab or document to a colour family, and the family to ready Tailwind class
 * strings. A kind goes through the lookup table to an accent name, and that name picks one record
 * from the palette, so kinds with the same name share one look. The palette is typed as a full
 * record over the names: a new name does not compile until it has its classes. Kinds without an
 * entry end at slate.
 */
export type AccentName = "emerald" | "sky" | "violet" | "amber" | "teal" | "rose" | "indigo" | "slate";

/** The classes of one colour family by the part they play. */
export interface Accent {
  /**
   * A background fill in the 500 shade; slate takes 400, here and in the next two.
   */
  rule: string;
  /**
   * Sets only the border's colour; its width has to come from another class.
   */
  frame: string;
  /**
   * Colours icons that draw with the current text colour, as Lucide's do.
   */
  icon: string;
  /**
   * The 700 shade in every family, darker than the icon's.
   */
  text: string;
  /**
   * Takes effect only inside an ancestor marked with Tailwind's `group` class, while the pointer
   * is over that ancestor.
   */
  groupText: string;
  /**
   * Fill and text together. The fill is 80 percent opaque, so the ground behind it shows through a
   * little.
   */
  chip: string;
  /**
   * Only a pale fill under the pointer; text and border keep their colours.
   */
  hover: string;
  /**
   * Fill, text and border colour of a light surface. Slate's fill is 100 where the others use 50.
   */
  soft: string;
  /**
   * White text on a 600 fill that darkens to 700 under the pointer, so it needs no `hover` beside
   * it.
   */
  solid: string;
  /**
   * Changes the border colour on focus and is no Tailwind ring, so it shows only on an element
   * that has a border.
   */
  ring: string;
  /**
   * Much stronger than `hover`: shade 400 against 50.
   */
  splitterHover: string;
  /**
   * Resting fill and border, with another border and shadow colour on hover. The shadow class sets
   * only the colour; its size has to come from another class.
   */
  tile: string;
  /**
   * Goes from 600 to 700 while the surrounding `group` is hovered.
   */
  tileText: string;
}

// Written out in full: the style sheet is built from the class names that stand in the source.
export const accentPalette: Record<AccentName, Accent> = {
  emerald: {
    rule: "bg-emerald-500",
    frame: "border-emerald-500",
    icon: "text-emerald-500",
    text: "text-emerald-700",
    groupText: "group-hover:text-emerald-700",
    chip: "bg-emerald-100/80 text-emerald-600",
    hover: "hover:bg-emerald-50",
    soft: "bg-emerald-50 text-emerald-700 border-emerald-200",
    solid: "bg-emerald-600 text-white hover:bg-emerald-700",
    ring: "focus:border-emerald-400",
    splitterHover: "hover:bg-emerald-400",
    tile: "bg-emerald-50 border-emerald-100 hover:border-emerald-400/30 hover:shadow-emerald-500/5",
    tileText: "text-emerald-600 group-hover:text-emerald-700",
  },
  sky: {
    rule: "bg-sky-500",
    frame: "border-sky-500",
    icon: "text-sky-500",
    text: "text-sky-700",
    groupText: "group-hover:text-sky-700",
    chip: "bg-sky-100/80 text-sky-600",
    hover: "hover:bg-sky-50",
    soft: "bg-sky-50 text-sky-700 border-sky-200",
    solid: "bg-sky-600 text-white hover:bg-sky-700",
    ring: "focus:border-sky-400",
    splitterHover: "hover:bg-sky-400",
    tile: "bg-sky-50 border-sky-100 hover:border-sky-400/30 hover:shadow-sky-500/5",
    tileText: "text-sky-600 group-hover:text-sky-700",
  },
  violet: {
    rule: "bg-violet-500",
    frame: "border-violet-500",
    icon: "text-violet-500",
    text: "text-violet-700",
    groupText: "group-hover:text-violet-700",
    chip: "bg-violet-100/80 text-violet-600",
    hover: "hover:bg-violet-50",
    soft: "bg-violet-50 text-violet-700 border-violet-200",
    solid: "bg-violet-600 text-white hover:bg-violet-700",
    ring: "focus:border-violet-400",
    splitterHover: "hover:bg-violet-400",
    tile: "bg-violet-50 border-violet-100 hover:border-violet-400/30 hover:shadow-violet-500/5",
    tileText: "text-violet-600 group-hover:text-violet-700",
  },
  amber: {
    rule: "bg-amber-500",
    frame: "border-amber-500",
    icon: "text-amber-500",
    text: "text-amber-700",
    groupText: "group-hover:text-amber-700",
    chip: "bg-amber-100/80 text-amber-600",
    hover: "hover:bg-amber-50",
    soft: "bg-amber-50 text-amber-700 border-amber-200",
    solid: "bg-amber-600 text-white hover:bg-amber-700",
    ring: "focus:border-amber-400",
    splitterHover: "hover:bg-amber-400",
    tile: "bg-amber-50 border-amber-100 hover:border-amber-400/30 hover:shadow-amber-500/5",
    tileText: "text-amber-600 group-hover:text-amber-700",
  },
  teal: {
    rule: "bg-teal-500",
    frame: "border-teal-500",
    icon: "text-teal-500",
    text: "text-teal-700",
    groupText: "group-hover:text-teal-700",
    chip: "bg-teal-100/80 text-teal-600",
    hover: "hover:bg-teal-50",
    soft: "bg-teal-50 text-teal-700 border-teal-200",
    solid: "bg-teal-600 text-white hover:bg-teal-700",
    ring: "focus:border-teal-400",
    splitterHover: "hover:bg-teal-400",
    tile: "bg-teal-50 border-teal-100 hover:border-teal-400/30 hover:shadow-teal-500/5",
    tileText: "text-teal-600 group-hover:text-teal-700",
  },
  rose: {
    rule: "bg-rose-500",
    frame: "border-rose-500",
    icon: "text-rose-500",
    text: "text-rose-700",
    groupText: "group-hover:text-rose-700",
    chip: "bg-rose-100/80 text-rose-600",
    hover: "hover:bg-rose-50",
    soft: "bg-rose-50 text-rose-700 border-rose-200",
    solid: "bg-rose-600 text-white hover:bg-rose-700",
    ring: "focus:border-rose-400",
    splitterHover: "hover:bg-rose-400",
    tile: "bg-rose-50 border-rose-100 hover:border-rose-400/30 hover:shadow-rose-500/5",
    tileText: "text-rose-600 group-hover:text-rose-700",
  },
  indigo: {
    rule: "bg-indigo-500",
    frame: "border-indigo-500",
    icon: "text-indigo-500",
    text: "text-indigo-700",
    groupText: "group-hover:text-indigo-700",
    chip: "bg-indigo-100/80 text-indigo-600",
    hover: "hover:bg-indigo-50",
    soft: "bg-indigo-50 text-indigo-700 border-indigo-200",
    solid: "bg-indigo-600 text-white hover:bg-indigo-700",
    ring: "focus:border-indigo-400",
    splitterHover: "hover:bg-indigo-400",
    tile: "bg-indigo-50 border-indigo-100 hover:border-indigo-400/30 hover:shadow-indigo-500/5",
    tileText: "text-indigo-600 group-hover:text-indigo-700",
  },
  slate: {
    rule: "bg-slate-400",
    frame: "border-slate-400",
    icon: "text-slate-400",
    text: "text-slate-700",
    groupText: "group-hover:text-slate-700",
    chip: "bg-slate-100/80 text-slate-600",
    hover: "hover:bg-slate-50",
    soft: "bg-slate-100 text-slate-700 border-slate-200",
    solid: "bg-slate-600 text-white hover:bg-slate-700",
    ring: "focus:border-slate-400",
    splitterHover: "hover:bg-slate-400",
    tile: "bg-slate-50 border-slate-100 hover:border-slate-400/30 hover:shadow-slate-500/5",
    tileText: "text-slate-600 group-hover:text-slate-700",
  },
};

/**
 * Keys are matched exactly, case included: `pdf` gives rose, `PDF` has no entry. Several kinds may
 * share one accent.
 */
const KINDS: Record<string, AccentName> = {
  latex: "emerald",
  code: "sky",
  python: "sky",
  notebook: "violet",
  jupyter: "violet",
  markdown: "amber",
  note: "amber",
  scratchpad: "amber",
  browser: "teal",
  pdf: "rose",
  ingestion: "rose",
  assets: "indigo",
  "search-results": "indigo",
  references: "indigo",
};

/** The accent of a kind of tab or document. */
export function tabAccent(kind: string | undefined): AccentName {
  // A missing kind and one without an entry both end here: `python` gives sky, `terminal` gives
  // slate.
  return KINDS[kind ?? ""] ?? "slate";
}

/**
 * Joins both steps: `references` gives indigo, then the indigo record. The result is the shared
 * palette object and not a copy, so a change to it would show wherever that accent is used.
 */
export function tabAccentClasses(kind: string | undefined): Accent {
  return accentPalette[tabAccent(kind)];
}
