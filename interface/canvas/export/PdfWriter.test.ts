/*
 * Checks the PDF writer from outside: a document with one pictured and one empty page goes to a
 * temporary file, pdfinfo reads its structure, and pdftoppm draws the first page so that single
 * pixels can be compared. Both programs must be installed for the test to pass.
 */
import { execFile } from "node:child_process";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { promisify } from "node:util";
import { deflateSync } from "node:zlib";
import { expect, it } from "vitest";
import type { PackedPicture } from "./packedPicture";
import { PdfWriter } from "./PdfWriter";

const run = promisify(execFile);

/** A picture whose left half is red and whose right half is white. */
function halfRed(width: number, height: number): PackedPicture {
  const colours = new Uint8Array(width * height * 3).fill(255);
  for (let pixel = 0; pixel < width * height; pixel += 1) {
    if (pixel % width < width / 2) colours.fill(0, pixel * 3 + 1, pixel * 3 + 3);
  }
  return { width, height, data: new Uint8Array(deflateSync(colours)), hasPngLines: false };
}

it("writes pages that another program draws with the pictures in their places", async () => {
  const writer = new PdfWriter();
  writer.addPage(halfRed(100, 60));
  writer.addPage(null);
  const folder = await mkdtemp(path.join(tmpdir(), "quillmar-pdf-"));
  const file = path.join(folder, "a.pdf");
  await writeFile(file, new Uint8Array(await writer.finish().arrayBuffer()));
  const { stdout, stderr } = await run("pdfinfo", [file]);
  expect(stderr).toBe("");
  expect(stdout).toMatch(/Pages:\s+2/);
  expect(stdout).toMatch(/Page size:\s+595.28 x 841.89 pts \(A4\)/);
  await run("pdftoppm", ["-r", "72", "-f", "1", "-l", "1", file, path.join(folder, "page")]);
  const picture = await readFile(path.join(folder, "page-1.ppm"));
  // Counting back from the end skips the PPM header, whose length is not worked out here.
  const colourAt = (x: number, y: number): number[] =>
    [...picture.subarray(-595 * 842 * 3)].slice((y * 595 + x) * 3, (y * 595 + x) * 3 + 3);
  // At 72 dpi a pixel is a point. The picture grows to about 523 × 314 points below the 36-point
  // margin, so height 50 meets its two halves, 20 the margin above, and 400 the paper below its
  // end near 350.
  expect([colourAt(100, 50), colourAt(400, 50), colourAt(100, 20), colourAt(100, 400)]).toEqual([
    [255, 0, 0],
    [255, 255, 255],
    [255, 255, 255],
    [255, 255, 255],
  ]);
  await rm(folder, { recursive: true });
});
