import type { PageLabels } from "../document/pageLabels";

/** The page that a typed number or label means; a number within the document wins over a label. */
export function pageFor(typed: string, pageCount: number, labels: PageLabels): number | null {
  const text = typed.trim();
  const number = text === "" ? Number.NaN : Number(text);
  if (Number.isInteger(number) && number >= 1 && number <= pageCount) return number;
  const index = text === "" ? -1 : (labels?.indexOf(text) ?? -1);
  return index < 0 ? null : index + 1;
}
