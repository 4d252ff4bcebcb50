import type { Diagnostics } from "../../../bridge/system";

/** Which build of the application runs, in a few letters. */
export function buildText(record: Diagnostics | null): string {
  if (record?.buildHash) return record.buildHash.slice(0, 12);
  return record?.packaged ? "unknown build" : "development build";
}

/** What a report of a problem begins with. It names no document and holds no key. */
export function diagnosticsText(record: Diagnostics | null, version: string): string {
  return [
    `Quillmar ${version}`,
    `build: ${record?.buildHash || buildText(record)}`,
    `node: ${record?.node ?? ""}  browser: ${record?.browser || navigator.userAgent}`,
    `platform: ${record?.platform || navigator.platform}`,
    `log: ${record?.logPath || "(none)"}`,
    `crash dumps: ${record?.crashDumps || "(none)"}`,
    `user data: ${record?.userData ?? ""}`,
  ].join("\n");
}
