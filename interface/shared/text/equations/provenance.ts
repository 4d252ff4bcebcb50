/*
 * Turns what is recorded about an equation's origin and check into the wording and colours of its
 * badge. `badgeModel` brings the parts together: without an entry the text depends on whether the
 * answer is still being written, and with one the swatch, headline, detail and dimming are derived
 * separately from `kind`. The status counts for derived equations, while quoted, stated and
 * unaccounted ones ignore it.
 */
import type { EquationProvenance } from "../../../../bridge/assistant";
import { accentPalette, type Accent, type AccentName } from "../../accents/accents";

/** Where an equation came from. Hosts may leave fields out of older answers. */
export type ProvenanceEntry = Partial<EquationProvenance>;

/**
 * The keys are also the verdicts that `isDimmed` knows. A status added here needs its text in
 * `DERIVED` too, or it gets a colour and still reads as "COULD NOT CHECK".
 */
const SWATCHES: Record<string, AccentName> = {
  PASS: "emerald",
  UNPROVEN: "amber",
  INFO: "slate",
  FAIL: "rose",
};

/**
 * A missing status becomes an empty string, and case does not count: `pass` reads as PASS.
 */
function statusOf(entry: ProvenanceEntry): string {
  return String(entry.status ?? "").toUpperCase();
}

/**
 * Null without an entry or a kind, which leaves the badge without an accent. A derived entry with
 * FAIL is rose; with a status that has no swatch it falls back to slate.
 */
export function provenanceSwatch(entry: ProvenanceEntry | undefined): AccentName | null {
  if (!entry?.kind) return null;
  if (entry.kind === "quoted") return "sky";
  if (entry.kind === "stated" || entry.kind === "unaccounted") return "slate";
  return SWATCHES[statusOf(entry)] ?? "slate";
}

/**
 * Several outcomes share slate, so strength tells them apart: a derived INFO is drawn at opacity
 * 90, a derived entry with an unknown or missing status at 60.
 */
function isDimmed(entry: ProvenanceEntry): boolean {
  return entry.kind === "unaccounted" || (entry.kind === "derived" && !(statusOf(entry) in SWATCHES));
}

type Headline = [headline: string, explanation: string];

const DERIVED: Record<string, Headline> = {
  PASS: ["CHECKED", "Computed in Python and verified by the CAS."],
  UNPROVEN: [
    "CHECKED NUMERICALLY",
    "The numerics agree; the CAS could not close it symbolically. This is not an error.",
  ],
  INFO: ["RECORDED", "Computed in Python, without a claim to verify."],
  FAIL: ["WRONG", "SymPy checked this step and it does not hold: a numeric substitution disagrees."],
};

function provenanceHeadline(entry: ProvenanceEntry): Headline {
  const status = statusOf(entry);
  switch (entry.kind) {
    case "derived":
      // An unknown status is named in the sentence, as in "came back TIMEOUT"; an empty one reads
      // "came back without a verdict".
      return (
        DERIVED[status] ?? [
          "COULD NOT CHECK",
          `The check for this equation came back ${status || "without a verdict"}, so it says nothing either way.`,
        ]
      );
    case "quoted":
      return ["QUOTED", `Copied from ${entry.source || "a paper this turn had open"}, not re-derived.`];
    case "stated":
      return ["PREMISE", "Recalled or assumed as a starting point; not checked."];
    // Takes `unaccounted` as well as entries that lack a kind.
    default:
      return [
        "NOT CHECKED",
        "Not checked by SymPy, and not a quote or a premise. Not known to be wrong — just unverified.",
      ];
  }
}

/**
 * Only derived and unaccounted equations show their note. The latter lose the prefix, so
 * "Unaccounted: no match" becomes "no match".
 */
function detailOf({ kind, note = "" }: ProvenanceEntry): string {
  if (kind === "derived") return note;
  return kind === "unaccounted" ? note.replace(/^unaccounted:\s*/i, "") : "";
}

export interface BadgeModel {
  /** Text colour and strength of the badge. */
  tone: string;
  accent: Accent | null;
  headline: string;
  explanation: string;
  detail: string;
  /**
   * One line of headline, explanation, detail and hint, which the badge uses as its `aria-label`.
   */
  title: string;
}

/** What the badge of an equation says. Without an entry it depends on whether the answer is finished. */
export function badgeModel(
  entry: ProvenanceEntry | undefined,
  label: string,
  isPending: boolean,
): BadgeModel {
  const hint = `Reference this equation in chat, e.g. "expand (${label})"`;
  if (!entry) {
    const [headline, explanation] = isPending
      ? [
          "NOT CHECKED YET",
          "The answer is still being written. Each equation is coloured when it finishes and its checks have run.",
        ]
      : [
          "NOT CLASSIFIED",
          "This answer was written before provenance was recorded, or the turn did not close normally.",
        ];
    // The pending explanation is two sentences long, so the title takes a shorter one. Its first
    // letter is lowered below because it follows a dash.
    const reason = isPending ? "The answer is still being written." : explanation;
    return {
      tone: "text-faint opacity-60",
      accent: null,
      headline,
      explanation,
      detail: "",
      title: `${headline} — ${reason.charAt(0).toLowerCase()}${reason.slice(1)} ${hint}`,
    };
  }
  const swatch = provenanceSwatch(entry);
  const accent = swatch ? accentPalette[swatch] : null;
  const [headline, explanation] = provenanceHeadline(entry);
  const detail = detailOf(entry);
  return {
    tone: `${accent?.text ?? "text-faint"} ${isDimmed(entry) ? "opacity-60" : "opacity-90"}`,
    accent,
    headline,
    explanation,
    detail,
    title: `${headline} — ${explanation}${detail ? ` (${detail})` : ""} ${hint}`,
  };
}
