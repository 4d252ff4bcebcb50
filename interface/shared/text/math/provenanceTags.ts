/**
 * Models close an equation with a tag that names the step it came from, such as "\tag{step 3}" or
 * "(\text{premise})". The tag is read for the equation's badge and not typeset.
 */

const LABEL = String.raw`T\d+\.\d+`;
const STEP = String.raw`(?:(?:${LABEL}\s*,?\s*)?step\s*[:#]?\s*\d+[a-z]?|premise[sd]?|${LABEL})`;
const ORIGIN = String.raw`(?:derived|quoted|stated)(?:\s*[:,—-][^{}]*)?`;
const BODY = String.raw`((?:${STEP}(?:\s*[,;]\s*${STEP})*)|${ORIGIN})`;
const ARGUMENT = String.raw`\{\s*\(?\s*${BODY}\s*\)?\s*\}`;
const SPACING = String.raw`(?:\\[,;:!]|\\q?quad(?![A-Za-z])|\s)*`;
const TEXT = String.raw`\\(?:text|mathrm|textrm)\s*${ARGUMENT}`;
const BIG = String.raw`\\[bB]igg?`;

const TAG_COMMAND = new RegExp(String.raw`\\tag\*?\s*${ARGUMENT}`, "gi");
const TEXT_COMMAND = new RegExp(
  String.raw`${SPACING}(?:\\left\(\s*${TEXT}\s*\\right\)|${BIG}l?\(\s*${TEXT}\s*${BIG}r?\)|\(\s*${TEXT}\s*\)|${TEXT})`,
  "gi",
);
const MAY_HOLD_TAG = /\\tag|premise|step|derived|quoted|stated/i;

/** The TeX without its provenance tags. */
export function stripProvenanceTags(tex: string): string {
  if (!tex || !MAY_HOLD_TAG.test(tex)) return tex;
  return tex.replace(TAG_COMMAND, "").replace(TEXT_COMMAND, "").trimEnd();
}

/** What the first provenance tag says, or null. */
export function provenanceCite(tex: string): string | null {
  if (!tex || !MAY_HOLD_TAG.test(tex)) return null;
  const match = [...tex.matchAll(TAG_COMMAND)][0] ?? [...tex.matchAll(TEXT_COMMAND)][0];
  const body = match?.slice(1).find((group) => group !== undefined);
  return body ? body.trim().replace(/\s+/g, " ") : null;
}
