/** The first page of a new browser tab. This form of it may be shown inside another page. */
export const START_PAGE = "https://www.google.com/webhp?igu=1";

const SCHEME = /^[a-z][a-z0-9+.-]*:\/\//i;
const HOST = /^(?:localhost|[\p{L}\p{N}_-]+(?:\.[\p{L}\p{N}_-]+)+)(?::\d+)?(?:[/?#]\S*)?$/u;

function searchAddress(text: string): string {
  return `https://www.google.com/search?igu=1&q=${encodeURIComponent(text)}`;
}

/** The address that a typed text means: what looks like one is opened, everything else is searched for. */
export function toBrowserUrl(text: string): string {
  const typed = text.trim();
  if (typed === "") return START_PAGE;
  if (SCHEME.test(typed)) return typed;
  return HOST.test(typed) ? `https://${typed}` : searchAddress(typed);
}

const SITES: [host: string, title: string][] = [
  ["scholar.google.", "Google Scholar"],
  ["arxiv.org", "arXiv"],
  ["overleaf.com", "Overleaf"],
  ["semanticscholar.org", "Semantic Scholar"],
  ["kaggle.com", "Kaggle"],
  ["huggingface.co", "HuggingFace"],
  ["gemini.google.com", "Gemini"],
  ["chatgpt.com", "ChatGPT"],
  ["claude.ai", "Claude"],
];

/** The title of a new browser tab until its page has given one. */
export function titleForUrl(address: string): string {
  const site = SITES.find(([host]) => address.includes(host));
  if (site) return site[1];
  try {
    return new URL(address).hostname || address;
  } catch {
    return address;
  }
}
