import { readAsDataUrl } from "./raster";

const fetched = new Map<string, Promise<string>>();

/** A file inside a picture of the page must be part of it. */
function embedded(address: string): Promise<string> {
  let known = fetched.get(address);
  if (!known) {
    known = fetch(address)
      .then(async (answer) => {
        if (!answer.ok) throw new Error(`"${address}" could not be read.`);
        return readAsDataUrl(await answer.blob());
      })
      .catch((error: unknown) => {
        fetched.delete(address);
        throw error;
      });
    fetched.set(address, known);
  }
  return known;
}

/** The page's style sheets as one text, with the fonts inside it that this text is written in. */
async function pageStyles(text: string): Promise<string> {
  const usedFonts = new Set(
    [...document.fonts].filter((face) => face.status === "loaded").map((face) => fontKey(face.family, face)),
  );
  const rules: string[] = [];
  const fonts: Promise<string>[] = [];
  for (const sheet of document.styleSheets) {
    for (const rule of sheet.cssRules) {
      if (!(rule instanceof CSSFontFaceRule)) rules.push(rule.cssText);
      else if (
        usedFonts.has(fontKey(rule.style.getPropertyValue("font-family"), faceOf(rule))) &&
        hasSignsFor(rule, text)
      ) {
        fonts.push(embeddedFont(rule, sheet.href ?? document.baseURI));
      }
    }
  }
  return [...(await Promise.all(fonts)), ...rules].join("\n");
}

function faceOf({ style }: CSSFontFaceRule): { weight: string; style: string } {
  return {
    weight: style.getPropertyValue("font-weight") || "normal",
    style: style.getPropertyValue("font-style") || "normal",
  };
}

function fontKey(family: string, { weight, style }: { weight: string; style: string }): string {
  const number = weight.replace("normal", "400").replace("bold", "700");
  return `${family.replace(/["']/g, "")} ${number} ${style}`;
}

/** A font of emoji is large, and most texts need none of it. */
function hasSignsFor({ style }: CSSFontFaceRule, text: string): boolean {
  const ranges = [...style.getPropertyValue("unicode-range").matchAll(/U\+([\da-f]+)(?:-([\da-f]+))?/gi)];
  if (ranges.length === 0) return true;
  const limits = ranges.map(
    ([, first = "", last = first]) => [parseInt(first, 16), parseInt(last, 16)] as const,
  );
  return [...new Set(text)].some((sign) => {
    const code = sign.codePointAt(0) ?? 0;
    return limits.some(([first, last]) => code >= first && code <= last);
  });
}

async function embeddedFont({ style }: CSSFontFaceRule, base: string): Promise<string> {
  let source = style.getPropertyValue("src");
  const address = /url\(["']?([^"')]+)["']?\)/.exec(source);
  if (address?.[1])
    source = source.replace(address[0], `url(${await embedded(new URL(address[1], base).href)})`);
  const face = `@font-face { ${style.cssText} src: ${source}; }`;
  if (style.getPropertyValue("unicode-range") === "") return face;
  // A font for some signs only is asked for when they are drawn, which would leave all text out of the
  // picture. Under another name, without a range, it is there from the start.
  return `${face}
@font-face { font-family: "Early"; src: ${source}; }
body::before { content: "1"; position: absolute; opacity: 0; font-family: "Early"; }`;
}

/**
 * Draws an element of the page, with what it inherits, as it looks. The element must be laid out, though
 * not in view. Pictures that cannot be read are left out, and so is all that is marked
 * `data-export-ignore`.
 */
export async function drawElement(
  context: CanvasRenderingContext2D,
  element: HTMLElement,
  { width, height, scale }: { width: number; height: number; scale: number },
): Promise<void> {
  const copy = element.cloneNode(true) as HTMLElement;
  for (const control of copy.querySelectorAll("[data-export-ignore]")) control.remove();
  const pictures = [...copy.querySelectorAll("img")];
  await Promise.all(
    pictures.map(async (picture) => {
      picture.removeAttribute("loading");
      if (picture.src.startsWith("data:")) return;
      try {
        picture.src = await embedded(picture.src);
      } catch {
        picture.removeAttribute("src");
      }
    }),
  );
  const markup = new XMLSerializer().serializeToString(copy);
  const styles = await pageStyles(copy.textContent);
  const { font, color } = getComputedStyle(element);
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width * scale}" height="${height * scale}" ` +
    `viewBox="0 0 ${width} ${height}"><style>${escaped(styles)}</style>` +
    `<foreignObject width="${width}" height="${height}"><body xmlns="http://www.w3.org/1999/xhtml" ` +
    `style="${escaped(`margin:0;background:none;font:${font.replaceAll('"', "'")};color:${color}`)}">${markup}</body>` +
    "</foreignObject></svg>";
  const picture = new Image();
  // Only a data address leaves the surface readable.
  picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
  await picture.decode();
  context.drawImage(picture, 0, 0, width * scale, height * scale);
}

function escaped(text: string): string {
  return text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll('"', "&quot;");
}
