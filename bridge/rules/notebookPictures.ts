/*
 * Removes from notebook objects the pictures that point outside the notebook, and counts them.
 * Each object passes through a recursive walk that treats texts, lists and records differently,
 * then through a step that flags images and links. The nested functions share one counter per
 * call.
 */
import type { CanvasObject } from "../notebooks";

const PICTURE_KEYS: ReadonlySet<string> = new Set([
  "src",
  "image",
  "imageData",
  "thumbnail",
  "poster",
  "icon",
  "favicon",
  "faviconData",
]);
const PICTURE_LISTS: ReadonlySet<string> = new Set(["plots", "images"]);
/**
 * Values nested deeper than this are returned unexamined, which bounds the recursion; the object
 * itself is at depth 0.
 */
const DEEPEST = 8;

type Fields = Record<string, unknown>;

function isDataUrl(value: unknown): boolean {
  return typeof value === "string" && /^\s*data:/i.test(value);
}

/** A text that leads to a file or an address outside the notebook. */
function isReference(value: unknown): boolean {
  // Matches a scheme, a drive letter or a leading slash or backslash. "C:\plots\a.png" matches;
  // "plots/a.png" does not.
  return typeof value === "string" && !isDataUrl(value) && /^\s*(?:[a-z][a-z0-9+.-]*:|[/\\])/i.test(value);
}

/**
 * Takes out of the objects every picture that is named and not embedded. Values in which nothing was
 * removed stay the same values.
 */
export function stripUnembeddedPictures(objects: CanvasObject[]): {
  objects: CanvasObject[];
  removedPictures: number;
} {
  let removedPictures = 0;

  function walk(value: unknown, depth: number): unknown {
    if (typeof value === "string") return withoutMarkdownPictures(value);
    if (typeof value !== "object" || value === null || depth > DEEPEST) return value;
    return Array.isArray(value) ? walkList(value, depth) : walkFields(value as Fields, depth);
  }

  function withoutMarkdownPictures(text: string): string {
    if (!text.includes("![") || isDataUrl(text)) return text;
    const parts = text.split("![");
    // Two pictures split the text into three parts, so two are counted. Dropping the "!" turns
    // each into an ordinary link.
    removedPictures += parts.length - 1;
    return parts.join("[");
  }

  function walkList(list: unknown[], depth: number): unknown[] {
    const next = list.map((entry) => walk(entry, depth + 1));
    return next.every((entry, index) => entry === list[index]) ? list : next;
  }

  function walkFields(fields: Fields, depth: number): Fields {
    const next: Fields = {};
    let isChanged = false;
    for (const [key, value] of Object.entries(fields)) {
      if (PICTURE_KEYS.has(key) && isReference(value)) {
        removedPictures += 1;
        isChanged = true;
        continue;
      }
      const kept =
        PICTURE_LISTS.has(key) && Array.isArray(value) ? value.filter((entry) => !isLeftOut(entry)) : value;
      // A list that lost nothing is walked as the original array, so it can keep its identity.
      const shortened = Array.isArray(kept) && Array.isArray(value) && kept.length < value.length;
      if (shortened) removedPictures += value.length - kept.length;
      next[key] = walk(shortened ? kept : value, depth + 1);
      isChanged ||= next[key] !== value;
    }
    return isChanged ? next : fields;
  }

  // The objects must be mapped before the counter is read; the order of these two properties
  // ensures that.
  return { objects: objects.map((object) => marked(walk(object, 0) as CanvasObject)), removedPictures };
}

function isLeftOut(entry: unknown): boolean {
  // An entry with no text in src, data or url is kept. Unlike isReference, this also drops
  // relative paths.
  const { src, data, url } = (typeof entry === "object" && entry !== null ? entry : {}) as Fields;
  const picture = typeof entry === "string" ? entry : (src ?? data ?? url);
  return typeof picture === "string" && !isDataUrl(picture);
}

/** Says on an object that its picture did not come along, and that no preview is to be fetched. */
function marked(object: CanvasObject): CanvasObject {
  const { content } = object;
  if (typeof content !== "object" || content === null) return object;
  // An image without any src is flagged too, and one already flagged is returned as it is.
  if (object.type === "image" && !isDataUrl(content.src) && content.srcOmitted !== true) {
    return { ...object, content: { ...content, src: "", srcOmitted: true } };
  }
  if (object.type === "link" && content.previewFetched !== true) {
    return { ...object, content: { ...content, previewFetched: true } };
  }
  return object;
}
