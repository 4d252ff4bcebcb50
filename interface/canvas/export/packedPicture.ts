/** A picture in red, green and blue as a PDF holds it: packed with zlib. */
export interface PackedPicture {
  width: number;
  height: number;
  data: Uint8Array<ArrayBuffer>;
  /** Each line was prepared the PNG way before it was packed. */
  hasPngLines: boolean;
}

/**
 * Packs what was drawn. The browser's own PNG holds the same bytes as a PDF when the surface is opaque,
 * and it is made several times faster than anything the page could do.
 */
export async function packPicture(canvas: HTMLCanvasElement): Promise<PackedPicture> {
  const { width, height } = canvas;
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, "image/png"));
  if (!blob) throw new Error("The page could not be drawn.");
  const png = new DataView(await blob.arrayBuffer());
  if (png.getUint8(COLOUR_TYPE) === RED_GREEN_BLUE) {
    return { width, height, data: dataOfPng(png), hasPngLines: true };
  }
  const pixels = canvas.getContext("2d")?.getImageData(0, 0, width, height).data;
  return { width, height, data: await deflate(withoutAlpha(pixels ?? [])), hasPngLines: false };
}

const COLOUR_TYPE = 25;
const RED_GREEN_BLUE = 2;
const SIGNATURE = 8;
const IDAT = 0x49444154;

function dataOfPng(png: DataView<ArrayBuffer>): Uint8Array<ArrayBuffer> {
  const parts: Uint8Array<ArrayBuffer>[] = [];
  for (let at = SIGNATURE; at < png.byteLength;) {
    const length = png.getUint32(at);
    if (png.getUint32(at + 4) === IDAT) parts.push(new Uint8Array(png.buffer, at + 8, length));
    at += length + 12;
  }
  const data = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 0));
  let at = 0;
  for (const part of parts) {
    data.set(part, at);
    at += part.length;
  }
  return data;
}

function withoutAlpha(pixels: ArrayLike<number>): Uint8Array<ArrayBuffer> {
  const colours = new Uint8Array((pixels.length / 4) * 3);
  for (let from = 0, to = 0; from < pixels.length; from += 4, to += 3) {
    colours[to] = pixels[from] ?? 0;
    colours[to + 1] = pixels[from + 1] ?? 0;
    colours[to + 2] = pixels[from + 2] ?? 0;
  }
  return colours;
}

async function deflate(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const packed = new Blob([bytes]).stream().pipeThrough(new CompressionStream("deflate"));
  return new Uint8Array(await new Response(packed).arrayBuffer());
}
