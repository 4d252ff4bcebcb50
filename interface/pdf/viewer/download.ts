/**
 * Saves bytes as a PDF file by clicking a temporary link to an object URL, which is released ten
 * seconds later because the browser may still read it after the click.
 */
const RELEASED_AFTER = 10_000;

/** Hands bytes to the browser as a download named after the document. */
export function saveBytes(bytes: Uint8Array, filePath: string): void {
  const address = URL.createObjectURL(
    new Blob([bytes as Uint8Array<ArrayBuffer>], { type: "application/pdf" }),
  );
  const link = document.createElement("a");
  link.href = address;
  link.download = downloadName(filePath);
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(address), RELEASED_AFTER);
}

export function downloadName(filePath: string): string {
  // `||` catches the empty last part of a path that ends in a slash.
  const name = filePath.split(/[/\\]/).at(-1) || "document.pdf";
  return /\.pdf$/i.test(name) ? name : `${name}.pdf`;
}
