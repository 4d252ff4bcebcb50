import { fileAddress, filePathOf } from "../../../bridge/rules/fileAddress";
import { baseName } from "../../../bridge/rules/paths";
import { bridge } from "../bridge/bridge";

let dragged: File | null = null;

/**
 * The picture that is being dragged from another pane and has no file, such as a figure that a program
 * has drawn: the browser does not hand over files that a page has made.
 */
export function draggedPicture(): File | null {
  return dragged;
}

/** Lets pictures be dragged from one pane to another as the files that they are. */
export function dragPicturesAsFiles(): void {
  document.addEventListener("dragstart", ({ target, dataTransfer }) => {
    dragged = null;
    if (!(target instanceof HTMLImageElement) || !dataTransfer) return;
    const path = pathOf(target.src);
    if (path) {
      dataTransfer.setData("text/plain", path);
      dataTransfer.setData("text/uri-list", fileAddress(path));
      return;
    }
    dragged = fileOf(target);
  });
  // The element that was dragged may be gone, and then only the drop is told. Its listeners come first.
  for (const end of ["dragend", "drop"]) window.addEventListener(end, () => (dragged = null));
}

/** The path of a file of this computer that the page shows. */
function pathOf(source: string): string | null {
  const root = new URL(bridge().getFileUrl?.("/") ?? "", location.href).href;
  return source.startsWith(root) ? filePathOf(`file:///${source.slice(root.length)}`) : null;
}

function fileOf({ src, alt }: HTMLImageElement): File | null {
  const [, type, data = ""] = /^data:image\/([\w+-]+);base64,(.*)$/s.exec(src) ?? [];
  if (!type) return null;
  const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
  const name = `${baseName(alt).replace(/\.\w+$/, "") || "Figure"}.${type.replace(/\+.*/, "")}`;
  return new File([bytes], name, { type: `image/${type}` });
}
