const DEVICE_NAMES = /^(con|prn|aux|nul|com\d|lpt\d)$/i;
const LONGEST = 120;

/**
 * A name that every system can store and that stays inside its folder: no separators, no control
 * characters, no leading dots, not too long.
 */
export function safeFileName(name: string, otherwise: string): string {
  const cleaned = name
    .normalize("NFC")
    .replace(/[\u0000-\u001f\u007f]+/g, " ")
    .replace(/[\\/:*?"<>|]+/g, "-")
    .replace(/\s+/g, " ")
    .replace(/^[\s.]+|[\s.]+$/g, "");
  const dot = cleaned.lastIndexOf(".");
  const ending = dot > 0 && cleaned.length - dot <= 12 ? cleaned.slice(dot) : "";
  const stem = [...cleaned.slice(0, cleaned.length - ending.length)].slice(0, LONGEST).join("").trim();
  if (stem === "" || /^-+$/.test(stem)) return otherwise + ending;
  return DEVICE_NAMES.test(stem) ? `${stem}-${ending}` : stem + ending;
}

/** The first of "name.ext", "name 2.ext", "name 3.ext" … that is not taken. */
export async function freeFileName(
  name: string,
  isTaken: (name: string) => boolean | Promise<boolean>,
): Promise<string> {
  const dot = name.lastIndexOf(".");
  const [stem, ending] = dot > 0 ? [name.slice(0, dot), name.slice(dot)] : [name, ""];
  for (let number = 1; ; number += 1) {
    const candidate = number === 1 ? name : `${stem} ${number}${ending}`;
    if (!(await isTaken(candidate))) return candidate;
  }
}
