import { deflateSync } from "node:zlib";

/** Text on a page. `x` and `y` count in points from the page's bottom left corner. */
export interface PdfLine {
  text: string;
  x: number;
  y: number;
  size?: number;
}

/** A rectangle that leads to a page (from 1), to a named place or to a web address. */
export interface PdfLink {
  rect: [number, number, number, number];
  to: { page: number; top?: number } | { name: string } | { url: string };
}

export interface PdfPage {
  width?: number;
  height?: number;
  rotate?: 0 | 90 | 180 | 270;
  lines?: PdfLine[];
  links?: PdfLink[];
  /** Drawn besides the lines, in the language of page contents. */
  drawing?: string;
  /** The page is lost. */
  broken?: boolean;
}

export interface PdfBookmark {
  title: string;
  page: number;
  children?: PdfBookmark[];
}

export interface PdfOptions {
  outline?: PdfBookmark[];
  /** The document's own page labels, as the label tree's `Nums` list. */
  labels?: string;
  /** Named places: the page (from 1) and the height on it. */
  names?: Record<string, { page: number; top: number }>;
  /** Makes a document that asks for a password. */
  locked?: boolean;
}

/** Writes a PDF with just what a test needs, so that no sample files have to be kept. */
export function writePdf(pages: PdfPage[], options: PdfOptions = {}): Buffer {
  const objects: (string | Buffer)[] = [];
  const add = (body: string | Buffer): number => objects.push(body);
  const reserve = (): number => add("null");
  const set = (number: number, body: string): void => {
    objects[number - 1] = body;
  };

  const catalog = reserve();
  const tree = reserve();
  const font = add("<< /Type /Font /Subtype /Type1 /BaseFont /Times-Roman /Encoding /WinAnsiEncoding >>");
  const pageNumbers = pages.map(reserve);
  const place = ({ page, top }: { page: number; top?: number }): string =>
    `[${pageNumbers[page - 1]} 0 R ${top === undefined ? "/Fit" : `/XYZ null ${top} null`}]`;

  pages.forEach((page, index) => {
    if (page.broken) {
      // A branch whose page is nowhere: the pages after it are still found.
      return set(
        pageNumbers[index]!,
        `<< /Type /Pages /Parent ${tree} 0 R /Count 1 /Kids [${catalog + 90_000} 0 R] >>`,
      );
    }
    const content = add(stream(contentOf(page)));
    const links = (page.links ?? []).map((link) => {
      const to = link.to;
      const target =
        "url" in to
          ? `/A << /S /URI /URI ${text(to.url)} >>`
          : `/Dest ${"name" in to ? text(to.name) : place(to)}`;
      return add(
        `<< /Type /Annot /Subtype /Link /Border [0 0 0] /Rect [${link.rect.join(" ")}] ${target} >>`,
      );
    });
    set(
      pageNumbers[index]!,
      `<< /Type /Page /Parent ${tree} 0 R /MediaBox [0 0 ${page.width ?? 612} ${page.height ?? 792}]` +
        ` /Rotate ${page.rotate ?? 0} /Contents ${content} 0 R /Resources << /Font << /F1 ${font} 0 R >> >>` +
        ` /Annots [${links.map((link) => `${link} 0 R`).join(" ")}] >>`,
    );
  });
  set(
    tree,
    `<< /Type /Pages /Count ${pages.length} /Kids [${pageNumbers.map((page) => `${page} 0 R`).join(" ")}] >>`,
  );

  const root = [`/Type /Catalog /Pages ${tree} 0 R`];
  if (options.outline)
    root.push(`/Outlines ${addOutline(options.outline, { add, reserve, set, place })} 0 R`);
  if (options.labels) root.push(`/PageLabels << /Nums [${options.labels}] >>`);
  if (options.names) {
    const entries = Object.entries(options.names).toSorted(([a], [b]) => (a < b ? -1 : 1));
    const list = entries.map(([name, target]) => `${text(name)} ${place(target)}`).join(" ");
    root.push(`/Names << /Dests << /Names [${list}] >> >>`);
  }
  set(catalog, `<< ${root.join(" ")} >>`);
  return fileOf(objects, catalog, options.locked === true);
}

/** A page of running text, its lines from top to bottom. */
export function textPage(lines: string[], page: Omit<PdfPage, "lines"> = {}): PdfPage {
  const top = (page.height ?? 792) - 72;
  return { ...page, lines: lines.map((line, index) => ({ text: line, x: 72, y: top - index * 14 })) };
}

function contentOf({ lines = [], drawing = "" }: PdfPage): string {
  const shown = lines.map(
    ({ text: line, x, y, size = 11 }) => `/F1 ${size} Tf 1 0 0 1 ${x} ${y} Tm ${text(line)} Tj`,
  );
  return [drawing, lines.length > 0 ? `BT ${shown.join("\n")} ET` : ""].join("\n");
}

interface Writer {
  add(body: string): number;
  reserve(): number;
  set(number: number, body: string): void;
  place(target: { page: number }): string;
}

function addOutline(bookmarks: PdfBookmark[], writer: Writer): number {
  const root = writer.reserve();
  const level = (items: PdfBookmark[], parent: number): string => {
    const numbers = items.map(writer.reserve);
    items.forEach((item, index) => {
      const around = [
        index > 0 ? `/Prev ${numbers[index - 1]} 0 R` : "",
        index < items.length - 1 ? `/Next ${numbers[index + 1]} 0 R` : "",
        item.children ? level(item.children, numbers[index]!) : "",
      ];
      writer.set(
        numbers[index]!,
        `<< /Title ${text(item.title)} /Parent ${parent} 0 R /Dest ${writer.place(item)} ${around.join(" ")} >>`,
      );
    });
    return `/First ${numbers[0]} 0 R /Last ${numbers.at(-1)} 0 R /Count ${numbers.length}`;
  };
  writer.set(root, `<< /Type /Outlines ${level(bookmarks, root)} >>`);
  return root;
}

function stream(content: string): Buffer {
  const packed = deflateSync(Buffer.from(content, "latin1"));
  return Buffer.concat([
    Buffer.from(`<< /Length ${packed.length} /Filter /FlateDecode >>\nstream\n`),
    packed,
    Buffer.from("\nendstream"),
  ]);
}

function text(value: string): string {
  return `(${value.replace(/[\\()]/g, "\\$&")})`;
}

function fileOf(objects: (string | Buffer)[], catalog: number, locked: boolean): Buffer {
  const parts: Buffer[] = [Buffer.from("%PDF-1.7\n%\xE2\xE3\xCF\xD3\n", "latin1")];
  let size = parts[0]!.length;
  const push = (part: Buffer): void => {
    parts.push(part);
    size += part.length;
  };
  const places = objects.map((body, index) => {
    const at = size;
    push(Buffer.from(`${index + 1} 0 obj\n`));
    push(typeof body === "string" ? Buffer.from(body, "latin1") : body);
    push(Buffer.from("\nendobj\n"));
    return at;
  });
  // No password fits these checks, the empty one neither.
  const lock = `/Encrypt << /Filter /Standard /V 1 /R 2 /P -4 /O <${"41".repeat(32)}> /U <${"42".repeat(32)}> >>`;
  const start = size;
  push(
    Buffer.from(
      [
        `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`,
        ...places.map((at) => `${String(at).padStart(10, "0")} 00000 n \n`),
        `trailer\n<< /Size ${objects.length + 1} /Root ${catalog} 0 R /ID [<00><00>] ${locked ? lock : ""} >>\n`,
        `startxref\n${start}\n%%EOF\n`,
      ].join(""),
    ),
  );
  return Buffer.concat(parts);
}
