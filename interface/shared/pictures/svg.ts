/**
 * Prepares SVG text for display and tells when a picture made from it is stale. Normalizing works
 * on strings, without a parser: it cuts out the element, splits off its opening tag, settles the
 * size and writes it back into that tag alone. The hash is compared with the one kept beside the
 * picture.
 */
const NAME_SPACE = "http://www.w3.org/2000/svg";
const LINK_NAME_SPACE = "http://www.w3.org/1999/xlink";

/** In CSS pixels. */
const UNITS: Record<string, number> = {
  "": 1,
  px: 1,
  pt: 4 / 3,
  pc: 16,
  mm: 96 / 25.4,
  cm: 96 / 2.54,
  in: 96,
};

/** What a new SVG block starts from. */
export const svgPlaceholder = `<svg xmlns="${NAME_SPACE}" viewBox="0 0 240 120">
  <rect x="8" y="8" width="224" height="104" rx="14" fill="none" stroke="#64748b" stroke-width="3" stroke-dasharray="8 6"/>
  <text x="120" y="68" text-anchor="middle" font-family="sans-serif" font-size="16" fill="#64748b">Paste SVG code</text>
</svg>`;

export type NormalizedSvg =
  | { ok: true; svg: string; width: number; height: number }
  | { ok: false; error: string };

/** Takes the drawing out of whatever stands around it, and gives it a size and its name spaces. */
export function normalizeSvg(text: string): NormalizedSvg {
  const start = text.search(/<svg[\s>]/i);
  if (start < 0) return { ok: false, error: "No <svg> element found." };
  // The last closing tag is taken, so that nested <svg> elements stay inside. With none, the
  // result is -1 and falls below `start`.
  const end = text.toLowerCase().lastIndexOf("</svg>");
  if (end < start) return { ok: false, error: "The <svg> element is not closed (no </svg>)." };
  const element = text.slice(start, end + "</svg>".length);
  const tagEnd = element.indexOf(">");
  const rest = element.slice(tagEnd);
  let tag = element.slice(0, tagEnd);

  // A missing viewBox leaves width and height at 0, and a fifth number lands in `more`; either way
  // there is no usable box.
  const [, , boxWidth = 0, boxHeight = 0, ...more] = (attribute(tag, "viewBox") ?? "")
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  const hasBox = more.length === 0 && boxWidth > 0 && boxHeight > 0;
  let width = lengthOf(attribute(tag, "width"));
  let height = lengthOf(attribute(tag, "height"));
  // One length and the box give the other: a width of 192 with a box of 200 by 100 makes the
  // height 96.
  if (hasBox && width && !height) height = (width * boxHeight) / boxWidth;
  if (hasBox && height && !width) width = (height * boxWidth) / boxHeight;
  // A single length without a box is discarded as well, which leads to the refusal below.
  if (!width || !height) [width, height] = hasBox ? [boxWidth, boxHeight] : [null, null];
  if (!width || !height) {
    return { ok: false, error: "The SVG has no size: give it a viewBox, or a width and height." };
  }
  width = hundredth(width);
  height = hundredth(height);
  // Written as bare numbers, so units such as cm are gone afterwards and the tag agrees with the
  // returned size.
  tag = withAttribute(withAttribute(tag, "width", String(width)), "height", String(height));
  if (attribute(tag, "xmlns") === null) tag = withAttribute(tag, "xmlns", NAME_SPACE);
  if (rest.includes("xlink:") && attribute(tag, "xmlns:xlink") === null) {
    tag = withAttribute(tag, "xmlns:xlink", LINK_NAME_SPACE);
  }
  return { ok: true, svg: tag + rest, width, height };
}

function attributePattern(name: string): RegExp {
  // The leading space keeps `width` from matching inside `stroke-width`. Group 1 is all before the
  // quotes; the value is in group 2 or 3, by the kind of quote.
  return new RegExp(String.raw`(\s${name}\s*=\s*)(?:"([^"]*)"|'([^']*)')`, "i");
}

function attribute(tag: string, name: string): string | null {
  const match = attributePattern(name).exec(tag);
  return match ? (match[2] ?? match[3] ?? "") : null;
}

function withAttribute(tag: string, name: string, value: string): string {
  const pattern = attributePattern(name);
  if (pattern.test(tag)) return tag.replace(pattern, (_, head: string) => `${head}"${value}"`);
  return `${tag.replace(/\/?\s*$/, "")} ${name}="${value}"`;
}

function lengthOf(text: string | null): number | null {
  const match = /^\s*([+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?)\s*([a-z]*)\s*$/i.exec(text ?? "");
  // Percentages fail the pattern and give NaN, and units not in the table, such as em, give 0.
  // Neither is above 0, so both become null, as do negative lengths.
  const value = Number(match?.[1]) * (UNITS[match?.[2]?.toLowerCase() ?? "-"] ?? 0);
  return value > 0 ? value : null;
}

function hundredth(value: number): number {
  return Math.round(value * 100) / 100;
}

/** An address that shows the drawing; its scripts do not run there. */
export function svgDataUrl(svg: string): string {
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
}

/** Tells whether a drawing has changed since a picture was made from it. */
export function svgHash(svg: string): string {
  let first = 2166136261;
  let second = 16777619;
  for (let at = 0; at < svg.length; at += 1) {
    const unit = svg.charCodeAt(at);
    first = Math.imul(first ^ unit, 16777619);
    second = Math.imul(second ^ unit, 1540483477);
  }
  // The unsigned shift avoids minus signs, and the length at the end keeps texts of different
  // lengths apart whatever the two sums are.
  return `${(first >>> 0).toString(36)}${(second >>> 0).toString(36)}:${svg.length}`;
}

/** Whether the content of an image block has a drawing without an up-to-date picture. */
export function needsRaster(content: { svg?: unknown; rasterOf?: unknown }): content is { svg: string } {
  const { svg, rasterOf } = content;
  // Without a recorded hash the comparison fails, so a drawing that never had a picture needs one.
  return typeof svg === "string" && svg.trim() !== "" && rasterOf !== svgHash(svg);
}
