/*
 * Gives short display texts for derivation nodes: the words for a kind of step, and texts cut to
 * fit.
 */
import type { DerivationNode } from "../../../bridge/assistant";

const VIA: Record<string, string> = {
  algebra: "algebra",
  substitute: "substitution",
  identity: "identity applied",
  approximation: "approximation",
  limit: "limit",
  choice: "branch chosen",
  ansatz: "ansatz",
};

/** What kind of step it is, in words. */
export function stepKind({ base, kind, via }: DerivationNode): string {
  return base ? kind : (VIA[via ?? "algebra"] ?? "");
}

export function cutText(text: string, length: number): string {
  // The ellipsis counts toward the limit: with length 5, "abcdefg" becomes "abcd…", while "abcde"
  // stays whole.
  return text.length > length ? `${text.slice(0, length - 1)}…` : text;
}
