/*
 * Makes the blocks that a user can add by hand, each with starting content and a size. Written and
 * drawn blocks go through the canvas's createBlock, while pictures from a file, a path or a drop
 * are first read and measured and then go through insertBlock. Reading is asynchronous, so a
 * picture's block appears only after the wait, with a status message shown meanwhile.
 */
import { fileAddress } from "../../../../bridge/rules/fileAddress";
import { extensionOf } from "../../../../bridge/rules/paths";
import { bridge } from "../../../shared/bridge/bridge";
import {
  downscaleImageFile,
  fetchImageDownscaled,
  fitDisplaySize,
  fitImageSize,
  normalizeSvg,
  svgPlaceholder,
} from "../../../shared/pictures";
import { defaultSize } from "../../model/objects";
import type { Canvas } from "../../state/canvas";
import { cellEditor } from "../code/CodeCellBlock";
import { shapeKinds, type ShapeKind } from "../shape/ShapeView";
import { insertBlock } from "./insertBlock";
import { samples } from "./samples";

/** What the insert menu makes. */

export function addMarkdown({ createBlock, viewport }: Canvas): void {
  const view = viewport.visibleBox().width;
  // Takes 92% of the view but leaves at least 48 units free, and never goes below 340. A view of
  // 1000 gives 920, one of 500 gives 452 instead of 460, and one of 300 gives 340, which is wider
  // than the view.
  const width = Math.max(340, Math.min(Math.round(view * 0.92), Math.round(view) - 48));
  createBlock("paragraph", { text: samples.markdown, isRich: true }, { width, height: 120 });
}

export function addText({ createBlock }: Canvas): void {
  createBlock("paragraph", { text: samples.text });
}

export function addEquation({ createBlock }: Canvas): void {
  createBlock("equation", { latex: samples.equation });
}

export async function addCode({ createBlock }: Canvas): Promise<void> {
  // The block is made only once the editor has loaded; if loading fails, the promise rejects and
  // no block appears.
  await cellEditor.load();
  createBlock("code_cell", { language: "python", code: samples.code });
}

export function addTable({ createBlock }: Canvas): void {
  createBlock("table", {
    columns: 3,
    colAlignments: ["left", "left", "left"],
    hasHeader: true,
    caption: "",
    label: "",
    rows: [
      [samples.header, "Header 2", "Header 3"],
      ["Item 1", "Value A", "$10"],
      ["Item 2", "Value B", "$20"],
    ],
  });
}

export function addLink({ createBlock }: Canvas, hint: "youtube" | "web"): void {
  createBlock("link", { url: "", hint });
}

export function addShape({ createBlock, store }: Canvas, kind: ShapeKind): void {
  // The entry found is passed on whole as the size; a kind that is not listed leaves the size
  // undefined.
  const size = shapeKinds.find((known) => known.id === kind);
  createBlock("shape", { kind, stroke: store.getState().penColour, strokeWidth: 3, flipped: false }, size);
}

export function addSvg({ createBlock }: Canvas): void {
  const drawing = normalizeSvg(svgPlaceholder);
  // Only the measuring uses the normalized drawing. The content keeps the placeholder as it is,
  // and without a valid measure no size is given.
  const size = drawing.ok ? fitDisplaySize(drawing.width, drawing.height) : undefined;
  createBlock("image", { svg: svgPlaceholder, src: "", caption: "" }, size);
}

const PICTURES = ["png", "jpg", "jpeg", "gif", "webp", "bmp", "avif", "svg"];

export async function addImageFromFile(canvas: Canvas): Promise<void> {
  const filters = [{ name: "Pictures", extensions: PICTURES }];
  // A cancelled choice, or a bridge that cannot select files, gives no path, and nothing is added.
  const path = await bridge().selectFile?.({ title: "Choose a picture", filters });
  if (path) await addPictureAt(canvas, path);
}

export function isPicturePath(path: string): boolean {
  return /^(?:[A-Za-z]:)?[\\/]/.test(path) && PICTURES.includes(extensionOf(path));
}

type Place = { x: number; y: number } | null;

/** A picture of this computer. One that cannot be read still stands on the page, with its address. */
export async function addPictureAt(canvas: Canvas, path: string, at: Place = null): Promise<void> {
  canvas.showStatus("Adding image…");
  const picture = await fetchImageDownscaled(bridge().getFileUrl?.(path) ?? "");
  canvas.showStatus("");
  const content = { src: picture?.src ?? fileAddress(path), sourcePath: path, caption: "" };
  // A picture with a given place is sized by another rule than one that goes to a free spot.
  const fit = at ? fitImageSize : fitDisplaySize;
  const size = picture ? fit(picture.width, picture.height) : defaultSize("image");
  insertBlock(canvas, { type: "image", content, ...size, at });
}

/** A picture that was dropped or pasted. */
export async function addPicture(canvas: Canvas, file: File, at: Place = null): Promise<void> {
  canvas.showStatus("Adding image…");
  const picture = await downscaleImageFile(file);
  canvas.showStatus(picture ? "" : "That image could not be read.");
  // Unlike addPictureAt, there is no path to fall back on here, so an unreadable file leaves only
  // the status message.
  if (!picture) return;
  const size = fitImageSize(picture.width, picture.height);
  insertBlock(canvas, { type: "image", content: { src: picture.src, caption: "" }, ...size, at });
}
