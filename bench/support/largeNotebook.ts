/*
 * Builds the text of a Jupyter notebook whose cells take turns: markdown with a formula, code with
 * a picture, code with printed lines. The pictures are PNG files put together chunk by chunk from
 * random bytes and stored as base64. The bytes of the pictures therefore differ from call to call,
 * while the order and the kinds of the cells do not.
 */
import { crc32, deflateSync } from "node:zlib";

/** A PNG of noise, which no compression makes small. */
function noisePicture(width: number, height: number): Buffer {
  // Each row has one filter byte before its three bytes a pixel: 320 by 234 makes 234 * 961 =
  // 224,874 bytes, or about 300 kB in base64.
  const rows = Buffer.alloc(height * (1 + width * 3));
  for (let at = 0; at < rows.length; at += 1) rows[at] = Math.floor(Math.random() * 256);
  // The fill above also wrote noise here, but a filter byte has to name a known filter; 0 means
  // that the row is stored as it is.
  for (let row = 0; row < height; row += 1) rows[row * (1 + width * 3)] = 0;
  const size = Buffer.alloc(13);
  size.writeUInt32BE(width, 0);
  size.writeUInt32BE(height, 4);
  // Eight bits a sample and colour type 2, which is RGB. The last three bytes stay 0: standard
  // compression and filtering, no interlacing.
  size.set([8, 2], 8);
  const chunk = (name: string, data: Buffer): Buffer => {
    const named = Buffer.concat([Buffer.from(name), data]);
    const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
    length.writeUInt32BE(data.length);
    // The checksum covers the name and the data, but not the length.
    check.writeUInt32BE(crc32(named));
    return Buffer.concat([length, named, check]);
  };
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  return Buffer.concat([
    signature,
    chunk("IHDR", size),
    chunk("IDAT", deflateSync(rows, { level: 1 })),
    chunk("IEND", Buffer.alloc(0)),
  ]);
}

/** The file of a notebook in which every third cell shows a figure of 300 kB. */
export function largeNotebook(cells: number): string {
  return JSON.stringify({
    nbformat: 4,
    nbformat_minor: 5,
    metadata: { kernelspec: { name: "python3", display_name: "Python 3", language: "python" } },
    cells: Array.from({ length: cells }, (_, number) => {
      const cell = { id: `cell-${number}`, metadata: {} };
      if (number % 3 === 0) {
        const source = `## Step ${number}\n\nThe rate is $\\lambda_{${number}} = \\frac{a}{b}$, as **measured**.`;
        return { ...cell, cell_type: "markdown", source };
      }
      // A function, so that noise is made only for the cells that show it.
      const picture = (): string => noisePicture(320, 234).toString("base64");
      return {
        ...cell,
        cell_type: "code",
        execution_count: number,
        source: `data = load("run ${number}")\nfor row in data:\n    total += row.value * ${number}\nplot(data)`,
        outputs:
          number % 3 === 1
            ? [{ output_type: "display_data", metadata: {}, data: { "image/png": picture() } }]
            : [{ output_type: "stream", name: "stdout", text: `total of run ${number}\n`.repeat(12) }],
      };
    }),
  });
}
