import { projectFolders } from "./projectLayout";

function slashed(path: unknown): string {
  return String(path ?? "").replaceAll("\\", "/");
}

/** The form in which two paths are compared: they name the same file when their keys are equal. */
export function pathKey(path: string): string {
  return slashed(path).toLowerCase();
}

/** The last segment of a path. */
export function baseName(path: string): string {
  return slashed(path).replace(/\/+$/, "").split("/").at(-1) ?? "";
}

/** Without the last segment. */
export function folderOf(path: string): string {
  return slashed(path)
    .replace(/\/+$/, "")
    .replace(/\/?[^/]*$/, "");
}

/** Lower-cased and without the dot; empty for a name without one. */
export function extensionOf(path: string): string {
  const name = baseName(path);
  const dot = name.lastIndexOf(".");
  return dot > 0 ? name.slice(dot + 1).toLowerCase() : "";
}

export function joinPath(root: string, ...segments: (string | null | undefined)[]): string {
  return [
    slashed(root).replace(/\/+$/, ""),
    ...segments.map((segment) => slashed(segment).replace(/^\/+|\/+$/g, "")),
  ]
    .filter((part, index) => part !== "" || (index === 0 && slashed(root).startsWith("/")))
    .join("/");
}

/** The path relative to a folder, or null when it lies outside it. */
export function relativeTo(folder: string, path: string): string | null {
  const root = pathKey(folder).replace(/\/+$/, "") + "/";
  return pathKey(path).startsWith(root) ? slashed(path).slice(root.length) : null;
}

const INVISIBLE =
  /[\u0000-\u001f\u007f-\u009f\u00ad\u061c\u180e\u200b-\u200f\u2028-\u202e\u2060-\u206f\ufeff\ufff9-\ufffb]/g;

/** The form in which a folder name is compared, so that look-alikes of "private" count as it. */
export function normalizePathSegment(segment: unknown): string {
  return String(segment ?? "")
    .normalize("NFKC")
    .toLowerCase()
    .replaceAll("\u0131", "i")
    .normalize("NFKD")
    .replace(/\p{M}/gu, "")
    .replace(INVISIBLE, "")
    .replace(/[^\p{L}\p{N}]+$/u, "");
}

/** A path's segments with "." and ".." worked out; null when it climbs above its start. */
function segmentsOf(path: string): string[] | null {
  const result: string[] = [];
  for (const segment of path.split("/")) {
    if (segment === "" || segment === ".") continue;
    if (segment !== "..") result.push(segment);
    else if (result.pop() === undefined) return null;
  }
  return result;
}

function isPrivateSegment(segment: string | undefined): boolean {
  return segment !== undefined && normalizePathSegment(segment) === projectFolders.private;
}

/** Whether a project-relative path lies in the folder whose files never reach a model. */
export function isPrivateRelativePath(path: unknown): boolean {
  return isPrivateSegment(segmentsOf(slashed(path))?.[0]);
}

/** The same for an absolute path, which needs the project folder to be placed. */
export function isPrivatePath(path: unknown, projectRoot?: string | null): boolean {
  const given = slashed(path).trim();
  if (!/^([A-Za-z]:)?\//.test(given)) return isPrivateRelativePath(given);
  if (!projectRoot) return false;
  const root = segmentsOf(slashed(projectRoot));
  const segments = segmentsOf(given);
  if (!root || !segments || segments.length <= root.length) return false;
  const isInside = root.every((segment, index) => segment.toLowerCase() === segments[index]?.toLowerCase());
  return isInside && isPrivateSegment(segments[root.length]);
}

/** What is shown instead of sending a private file. */
export function privateNotice(path?: string): string {
  const name = path ? baseName(path) : "This file";
  return `${name} is in your private/ folder, so it is never sent to the assistant. Move it out of private/ to use it here.`;
}
