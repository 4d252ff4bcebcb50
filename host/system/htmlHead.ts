/** What the head of an HTML page says about it. */
export interface HtmlHead {
  title?: string;
  siteName?: string;
  description?: string;
  /** Full addresses. */
  image?: string;
  icon?: string;
}

/**
 * Quoted values are taken whole, so a `>` inside one, as in `content="a > b"`, does not end the
 * tag.
 */
const TAG = /<(meta|link)\b((?:[^>"']|"[^"]*"|'[^']*')*)>/gi;
const ATTRIBUTE = /([^\s=/>"']+)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'>]+))/g;

/** Reads the beginning of a page. Addresses in it are taken from `base`, the page's own. */
export function readHead(html: string, base: string): HtmlHead {
  // Comments go first, an unclosed one up to the end of the text, then scripts and styles, so tags
  // written inside them are not taken for the page's own.
  const text = html.replace(/<!--[\s\S]*?(?:-->|$)/g, "").replace(/<(script|style)\b[\s\S]*?<\/\1\s*>/gi, "");
  const meta = new Map<string, string>();
  let icon: string | undefined;
  for (const [, tag = "", inner = ""] of text.matchAll(TAG)) {
    const values = attributesOf(inner);
    if (tag.toLowerCase() === "meta") {
      const name = (values.get("property") ?? values.get("name") ?? "").toLowerCase();
      const content = values.get("content")?.trim();
      // The first filled value wins; an empty one is passed over, so a later tag or a fallback can
      // supply it.
      if (name && content && !meta.has(name)) meta.set(name, content);
    } else if (/(^|\s)icon(\s|$)/i.test(values.get("rel") ?? "")) {
      // `shortcut icon` counts and `apple-touch-icon` does not, since `icon` must stand as a word
      // of its own. A link without a usable address leaves room for the next.
      icon ??= addressIn(values.get("href"), base);
    }
  }
  const title = /<title\b[^>]*>([\s\S]*?)<\/title/i.exec(text)?.[1];
  // Values in `meta` were already decoded by `attributesOf`, so only the title is decoded here; a
  // second pass would alter text that shows an escape literally.
  return {
    title: shortened(meta.get("og:title") ?? (title && decoded(title)), 300),
    siteName: shortened(meta.get("og:site_name"), 100),
    description: shortened(meta.get("og:description") ?? meta.get("description"), 500),
    image: addressIn(meta.get("og:image") ?? meta.get("twitter:image"), base),
    icon: icon ?? addressIn("/favicon.ico", base),
  };
}

function attributesOf(text: string): Map<string, string> {
  const values = new Map<string, string>();
  for (const [, name = "", double, single, bare] of text.matchAll(ATTRIBUTE)) {
    values.set(name.toLowerCase(), decoded(double ?? single ?? bare ?? ""));
  }
  return values;
}

/**
 * Relative addresses are resolved against `base`; a result with a scheme other than http or https,
 * such as `data:`, counts as none.
 */
function addressIn(text: string | undefined, base: string): string | undefined {
  if (!text || !URL.canParse(text, base)) return undefined;
  const url = new URL(text, base);
  return /^https?:$/.test(url.protocol) ? url.href : undefined;
}

/**
 * The ellipsis is counted: with a limit of 300, longer text keeps at most 299 characters before
 * it. Blank text becomes undefined.
 */
function shortened(text: string | undefined, most: number): string | undefined {
  const clean = text?.replace(/\s+/g, " ").trim();
  if (!clean) return undefined;
  return clean.length > most ? `${clean.slice(0, most - 1).trimEnd()}…` : clean;
}

/** The names that turn up in titles and descriptions; all other characters come as themselves or as numbers. */
const NAMED: Record<string, string> = {
  amp: "&",
  lt: "<",
  gt: ">",
  quot: '"',
  apos: "'",
  nbsp: " ",
  ndash: "–",
  mdash: "—",
  hellip: "…",
  lsquo: "‘",
  rsquo: "’",
  ldquo: "“",
  rdquo: "”",
  middot: "·",
  laquo: "«",
  raquo: "»",
};

/**
 * `&#65;` and `&#x41;` both give A, while unknown names and numbers outside 1 to 0x10ffff stay as
 * written.
 */
function decoded(text: string): string {
  return text.replace(/&(?:#(\d{1,7})|#x([\da-f]{1,6})|(\w+));/gi, (whole, decimal, hex, name) => {
    if (name) return NAMED[String(name).toLowerCase()] ?? whole;
    const code = decimal ? Number(decimal) : Number.parseInt(String(hex), 16);
    return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : whole;
  });
}
