import type { Outcome } from "../../bridge/outcome";
import type { WebPageCheck } from "../../bridge/system";

const LONGEST_WAIT = 12_000;

/** Reads a page's headers before it is put into a frame, so that a site which refuses frames is not shown empty. */
export async function checkWebPage(url: string): Promise<Outcome<WebPageCheck>> {
  if (!/^https?:/i.test(url)) return { success: false, error: "Only web addresses can be shown." };
  try {
    const answer = await fetch(url, {
      signal: AbortSignal.timeout(LONGEST_WAIT),
      headers: { Accept: "text/html,*/*;q=0.8" },
    });
    await answer.body?.cancel();
    return { success: true, url: answer.url, framable: allowsFrames(answer.headers) };
  } catch (error) {
    return { success: false, error: reasonFor(error) };
  }
}

export function allowsFrames(headers: Headers): boolean {
  const policies = (headers.get("content-security-policy") ?? "").split(/[;,]/);
  const ancestors = policies.find((directive) => /^\s*frame-ancestors\b/i.test(directive));
  // A policy on ancestors replaces the older header.
  if (ancestors) return /(^|\s)(\*|https?:)(\s|$)/i.test(ancestors.replace(/^\s*frame-ancestors/i, ""));
  return !/deny|sameorigin|allow-from/i.test(headers.get("x-frame-options") ?? "");
}

function reasonFor(error: unknown): string {
  const cause = (error as { cause?: { code?: string } }).cause?.code ?? "";
  if (/ENOTFOUND|EAI_AGAIN/.test(cause)) return "This address was not found.";
  if (/ECONNREFUSED/.test(cause)) return "Nothing answers at this address.";
  if (/CERT|SSL|TLS/i.test(cause)) return "The connection to this site is not secure.";
  if ((error as Error).name === "TimeoutError") return "The site did not answer in time.";
  return "The site could not be reached.";
}
