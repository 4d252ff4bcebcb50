/** The address by which language servers know a file. */
export function pathToFileUri(path: string): string {
  const slashed = path.replaceAll("\\", "/");
  const rooted = /^[A-Za-z]:/.test(slashed) ? `/${slashed}` : slashed.replace(/^\/\//, "/");
  const segments = rooted
    .split("/")
    .map((segment, index) =>
      index === 1 && /^[A-Za-z]:$/.test(segment) ? segment : encodeURIComponent(segment),
    );
  return `file://${segments.join("/")}`;
}

/** Null for what is not the address of a file. */
export function fileUriToPath(uri: string): string | null {
  const parts = /^file:\/\/([^/]*)(\/.*)$/i.exec(uri);
  if (!parts) return null;
  const [, host = "", encoded = ""] = parts;
  let path: string;
  try {
    path = decodeURIComponent(encoded);
  } catch {
    return null;
  }
  if (host !== "" && host.toLowerCase() !== "localhost") return `//${host}${path}`;
  return path.replace(/^\/(?=[A-Za-z]:)/, "");
}

/** Each may be a path or an address. */
export function sameFilePath(a: string, b: string): boolean {
  const key = (text: string): string => (fileUriToPath(text) ?? text.replaceAll("\\", "/")).toLowerCase();
  return key(a) === key(b);
}
