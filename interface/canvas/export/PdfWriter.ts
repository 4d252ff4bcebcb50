/*
 * Builds a PDF by hand as a list of parts, with a running byte count from which the closing
 * cross-reference table gets its offsets. Pages may be added one after another because the catalog
 * and the page list have fixed ids and are written last, when the pages are known. `finish` is
 * therefore the last call, made once: it appends those objects, the table and the trailer to the
 * same parts.
 */
import type { PackedPicture } from "./packedPicture";

/** A4 in points. */
const PAGE_WIDTH = 595.28;
const PAGE_HEIGHT = 841.89;
const MARGIN = 36;

/** What a page offers inside its margins. */
export const contentWidth = PAGE_WIDTH - 2 * MARGIN;
export const contentHeight = PAGE_HEIGHT - 2 * MARGIN;

const CATALOG = 1;
const PAGES = 2;
const FIRST_FREE = 3;

/** Writes a document of A4 pages that each show one picture. Pages are kept packed. */
export class PdfWriter {
  private readonly parts: (string | Uint8Array<ArrayBuffer>)[] = [];
  private readonly offsets = new Map<number, number>();
  private readonly pageIds: number[] = [];
  private length = 0;
  private nextId = FIRST_FREE;

  constructor() {
    // The line of high characters tells mail programs that the file is not text.
    this.write("%PDF-1.5\n%");
    // Given as bytes, since a Blob would encode such characters in a string as two bytes each.
    this.write(new Uint8Array([0xe2, 0xe3, 0xcf, 0xd3]));
    this.write("\n");
  }

  /** The picture hangs from the top margin, centred; without one the page stays empty. */
  addPage(picture: PackedPicture | null): void {
    const page = this.nextId;
    // Three ids go to each page, for the page, its content and its image: 3, 4, 5, then 6, 7, 8.
    // Without a picture the third stays unused and `finish` lists it as free.
    this.nextId += 3;
    this.pageIds.push(page);
    const [content, image] = [page + 1, page + 2];
    const resources = picture ? `/XObject << /Picture ${image} 0 R >>` : "";
    this.object(
      page,
      `<< /Type /Page /Parent ${PAGES} 0 R /MediaBox [0 0 ${PAGE_WIDTH} ${PAGE_HEIGHT}] ` +
        `/Resources << ${resources} >> /Contents ${content} 0 R >>`,
    );
    this.stream(content, "", new TextEncoder().encode(picture ? placing(picture) : ""));
    if (!picture) return;
    const { width, height, data, hasPngLines } = picture;
    // The reader must undo the PNG line filters after unpacking, and needs the row width to find
    // where each line begins.
    const lines = hasPngLines
      ? ` /DecodeParms << /Predictor 15 /Colors 3 /BitsPerComponent 8 /Columns ${width} >>`
      : "";
    this.stream(
      image,
      `/Type /XObject /Subtype /Image /Width ${width} /Height ${height} /ColorSpace /DeviceRGB ` +
        `/BitsPerComponent 8 /Filter /FlateDecode${lines}`,
      data,
    );
  }

  finish(): Blob {
    const kids = this.pageIds.map((id) => `${id} 0 R`).join(" ");
    this.object(PAGES, `<< /Type /Pages /Count ${this.pageIds.length} /Kids [${kids}] >>`);
    this.object(CATALOG, `<< /Type /Catalog /Pages ${PAGES} 0 R >>`);
    const start = this.length;
    // Readers find entries by position, so there is one for each id from 0, and each is exactly 20
    // bytes long, the space before the line break included.
    const entries = Array.from({ length: this.nextId }, (_, id) => {
      const offset = this.offsets.get(id);
      return offset === undefined
        ? `0000000000 ${id === 0 ? "65535" : "00000"} f \n`
        : `${String(offset).padStart(10, "0")} 00000 n \n`;
    });
    this.write(`xref\n0 ${this.nextId}\n${entries.join("")}`);
    this.write(`trailer\n<< /Size ${this.nextId} /Root ${CATALOG} 0 R >>\nstartxref\n${start}\n%%EOF\n`);
    return new Blob(this.parts, { type: "application/pdf" });
  }

  private object(id: number, body: string): void {
    this.offsets.set(id, this.length);
    this.write(`${id} 0 obj\n${body}\nendobj\n`);
  }

  private stream(id: number, entries: string, bytes: Uint8Array<ArrayBuffer>): void {
    this.offsets.set(id, this.length);
    this.write(`${id} 0 obj\n<< ${entries} /Length ${bytes.length} >>\nstream\n`);
    this.write(bytes);
    this.write("\nendstream\nendobj\n");
  }

  private write(part: string | Uint8Array<ArrayBuffer>): void {
    this.parts.push(part);
    // For strings this counts characters, which equals bytes only while they are ASCII. Anything
    // else would shift the later offsets.
    this.length += part.length;
  }
}

/**
 * An image fills a unit square, which the matrix stretches and moves; heights count from the
 * bottom of the page. For 100 × 60 the scale is 5.2328, the drawn size 523.28 × 313.968, x 36 and
 * y 491.922. Fixed decimals keep out exponents, which PDF numbers do not allow.
 */
function placing({ width, height }: PackedPicture): string {
  const scale = Math.min(contentWidth / width, contentHeight / height);
  const [drawnWidth, drawnHeight] = [width * scale, height * scale];
  const x = (PAGE_WIDTH - drawnWidth) / 2;
  const y = PAGE_HEIGHT - MARGIN - drawnHeight;
  const matrix = [drawnWidth, 0, 0, drawnHeight, x, y].map((value) => value.toFixed(3));
  return `${matrix.join(" ")} cm /Picture Do`;
}
