/**
 * "app-file:" addresses name local files inside documents, notebooks and tabs. New ones are encoded;
 * older ones are not, and come with three or four slashes, so both forms are read.
 */

const SCHEME = /^(?:app-file|file):\/*/i;

/** The address of a file, as documents store it. */
export function fileAddress(path: string): string {
  const slashed = path.replaceAll("\\", "/").replace(/^\/+/, "");
  return `app-file:///${slashed
    .split("/")
    .map(encodeURIComponent)
    .join("/")
    .replace(/^([A-Za-z])%3A/, "$1:")}`;
}

export function isFileAddress(address: string): boolean {
  return SCHEME.test(address);
}

/**
 * The path that an "app-file:" or "file:" address names. A query or fragment is part of an address in
 * the encoded form; in the old form "#", "?" and "%" belong to the name, and callers who can ask the
 * host try `oldFilePathOf` when the file is not there.
 */
export function filePathOf(address: string): string {
  const rest = address.replace(SCHEME, "").replace(/[?#].*$/s, "");
  return absolute(decodeSafely(rest));
}

/** The path in an address that was stored without encoding. */
export function oldFilePathOf(address: string): string {
  return absolute(address.replace(SCHEME, ""));
}

/** Decodes what is encoded, and leaves alone what only looks like it ("100%.pdf"). */
export function decodeSafely(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

function absolute(rest: string): string {
  const bare = rest.replace(/^\/+/, "");
  return /^[A-Za-z]:\//.test(bare) ? bare : `/${bare}`;
}
