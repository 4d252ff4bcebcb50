import type { TextItem } from "./text";

type SearchedItem = Pick<TextItem, "str" | "hasEOL">;

/** A page's text as a search compares it: in small letters, the end of a line and any run of blanks as one. */
export function searchableText(items: readonly SearchedItem[]): string {
  return fold(items.map((item) => (item.hasEOL ? `${item.str} ` : item.str)).join("")).replace(/\s+/g, " ");
}

/**
 * Lower case that keeps every character in its place. Whole-text lower-casing does not: "İ" grows by a
 * character, and "Σ" turns into another letter at the end of a word.
 */
export function fold(text: string): string {
  return text.replaceAll("İ", "i").toLowerCase().replaceAll("ς", "σ");
}
