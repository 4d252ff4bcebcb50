import type { Outcome } from "../../bridge/outcome";
import type { WebPageCheck } from "../../bridge/system";
import { readHead } from "./htmlHead";

const LONGEST_WAIT = 12_000;
const MOST_OF_PAGE = 64 << 10;

/**
 * Looks at a page before it is put into a frame, so that a site which refuses frames is not shown empty.
 * The frame goes to the same address next, so this may ask whatever the user could open.
 */
export async function checkWebPage(address: string, userAgent: string): Promise<Outcome<WebPageCheck>> {
  if (!/^https?:/i.test(address)) return { success: false, error: "Only web addresses can be shown." };
  try {
    const answer = await ask(address, userAgent);
    const type = answer.headers.get("content-type") ?? "text/html";
    const isSaved = /^\s*attachment/i.test(answer.headers.get("content-disposition") ?? "");
    const isPage = !isSaved && /^(text|image|audio|video)\/|html|xml|json/i.test(type);
    const head = /html/i.test(type) ? readHead(await beginningOf(answer), answer.url) : {};
    await answer.body?.cancel().catch(() => undefined);
    return {
      success: true,
      url: answer.url,
      framable: isPage && allowsFrames(answer.headers),
      isPage,
      title: head.title,
      favicon: head.icon,
    };
  } catch (error) {
    return { success: false, error: reasonFor(error) };
  }
}

async function ask(address: string, userAgent: string): Promise<Response> {
  const request = {
    signal: AbortSignal.timeout(LONGEST_WAIT),
    headers: { Accept: "text/html,*/*;q=0.8", "User-Agent": userAgent },
  };
  try {
    return await fetch(address, request);
  } catch (error) {
    // Programs on this computer, such as a notebook server, rarely speak the secure protocol.
    const local = address.replace(/^https:(\/\/(?:localhost|127\.0\.0\.1|\[::1\])(?:[:/]|$))/i, "http:$1");
    if (local === address) throw error;
    return fetch(local, request);
  }
}

async function beginningOf(answer: Response): Promise<string> {
  if (!answer.body) return "";
  const reader = answer.body.getReader();
  const decoder = new TextDecoder();
  let text = "";
  while (text.length < MOST_OF_PAGE && !/<\/head|<body/i.test(text)) {
    const { value, done } = await reader.read();
    if (done) break;
    text += decoder.decode(value, { stream: true });
  }
  reader.releaseLock();
  return text;
}

export function allowsFrames(headers: Headers): boolean {
  const policies = (headers.get("content-security-policy") ?? "").split(/[;,]/);
  const ancestors = policies.filter((directive) => /^\s*frame-ancestors\b/i.test(directive));
  // A policy on ancestors replaces the older header. Of several, each must agree.
  if (ancestors.length > 0) return ancestors.every((directive) => /\s(\*|http:)(\s|$)/i.test(directive));
  return !/deny|sameorigin/i.test(headers.get("x-frame-options") ?? "");
}

function reasonFor(error: unknown): string {
  const cause = (error as { cause?: { code?: string } }).cause?.code ?? "";
  if (/ENOTFOUND|EAI_AGAIN/.test(cause)) return "This address was not found.";
  if (/ECONNREFUSED/.test(cause)) return "Nothing answers at this address.";
  if (/CERT|SSL|TLS/i.test(cause)) return "The connection to this site is not secure.";
  if ((error as Error).name === "TimeoutError") return "The site did not answer in time.";
  return "The site could not be reached.";
}
