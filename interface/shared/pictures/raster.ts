import { svgDataUrl } from "./svg";

export interface SizedPicture {
  /** A data URL. */
  src: string;
  width: number;
  height: number;
}

const SVG_SIDE = 1600;
const DISPLAY_SIDE = 420;
/** Larger files are packed again even when their sides are short enough. */
const LARGEST_KEPT_FILE = 4_000_000;

/** Rejects when the address leads to no picture. */
export async function loadPicture(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.crossOrigin = "anonymous";
  picture.src = address;
  await picture.decode();
  return picture;
}

/** A drawing surface with paper on it. */
export function whiteCanvas(
  width: number,
  height: number,
): { canvas: HTMLCanvasElement; context: CanvasRenderingContext2D } {
  const canvas = document.createElement("canvas");
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(height));
  const context = canvas.getContext("2d", { alpha: false });
  if (!context) throw new Error("No drawing surface could be made.");
  context.fillStyle = "#ffffff";
  context.fillRect(0, 0, canvas.width, canvas.height);
  return { canvas, context };
}

/** The size at which a new picture stands on a page. */
export function fitDisplaySize(width: number, height: number): { width: number; height: number } {
  const scale = DISPLAY_SIDE / Math.max(width, height, 1);
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

/** The size of a picture that was dropped or pasted: never larger than it is, and never too small to grasp. */
export function fitImageSize(
  width: number,
  height: number,
  maxWidth = 460,
  maxHeight = 520,
): { width: number; height: number } {
  if (!width || !height) return { width: 420, height: 260 };
  const scale = Math.min(1, maxWidth / width, maxHeight / height);
  return { width: Math.max(80, Math.round(width * scale)), height: Math.max(60, Math.round(height * scale)) };
}

/** A drawing as a PNG on a clear ground, or null when it cannot be drawn. */
export async function rasterizeSvg(svg: string, width: number, height: number): Promise<string | null> {
  try {
    const picture = await loadPicture(svgDataUrl(svg));
    const scale = SVG_SIDE / Math.max(width, height);
    const canvas = document.createElement("canvas");
    canvas.width = Math.max(1, Math.round(width * scale));
    canvas.height = Math.max(1, Math.round(height * scale));
    canvas.getContext("2d")?.drawImage(picture, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL("image/png");
  } catch {
    return null;
  }
}

/** A picture file, made small enough to keep in a notebook; null when it is no picture. */
export async function downscaleImageFile(
  file: Blob,
  maxSide = 2000,
  quality = 0.85,
): Promise<SizedPicture | null> {
  const address = URL.createObjectURL(file);
  try {
    const picture = await loadPicture(address);
    const { naturalWidth, naturalHeight } = picture;
    if (!naturalWidth || !naturalHeight) return null;
    const scale = Math.min(1, maxSide / Math.max(naturalWidth, naturalHeight));
    if (scale === 1 && file.size <= LARGEST_KEPT_FILE) {
      return { src: await readAsDataUrl(file), width: naturalWidth, height: naturalHeight };
    }
    const { canvas, context } = whiteCanvas(naturalWidth * scale, naturalHeight * scale);
    context.drawImage(picture, 0, 0, canvas.width, canvas.height);
    return { src: canvas.toDataURL("image/jpeg", quality), width: canvas.width, height: canvas.height };
  } catch {
    return null;
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** The same for the picture at an address. */
export async function fetchImageDownscaled(address: string): Promise<SizedPicture | null> {
  try {
    const answer = await fetch(address);
    const body = answer.ok ? await answer.blob() : null;
    return body && body.size > 0 ? await downscaleImageFile(body) : null;
  } catch {
    return null;
  }
}

export function readAsDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error ?? new Error("The picture could not be read."));
    reader.readAsDataURL(blob);
  });
}
