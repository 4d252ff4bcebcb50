import type { FileFilter, FolderListing } from "../../../bridge/files";
import { baseName, extensionOf } from "../../../bridge/rules/paths";

type Entry = FolderListing["entries"][number];

export function withExtension(path: string, filters: FileFilter[] = []): string {
  const wanted = filters.flatMap((filter) => filter.extensions).filter((extension) => extension !== "*");
  const first = wanted[0];
  return first === undefined || wanted.includes(extensionOf(path)) ? path : `${path}.${first}`;
}

export function fitsFilters(name: string, filters: FileFilter[] = []): boolean {
  const wanted = filters.flatMap((filter) => filter.extensions);
  return wanted.length === 0 || wanted.includes("*") || wanted.includes(extensionOf(name));
}

/**
 * What Tab makes of a typed path: as much of the names as the entries that begin like it share. A
 * single folder gets a slash, so that the next Tab goes on inside it.
 */
export function completePath(typed: string, entries: Entry[]): string {
  const start = /[/\\]$/.test(typed) ? "" : baseName(typed);
  const fitting = entries.filter((entry) => entry.name.toLowerCase().startsWith(start.toLowerCase()));
  const [first, ...others] = fitting;
  if (!first) return typed;
  if (others.length === 0)
    return typed.slice(0, typed.length - start.length) + first.name + (first.type === "folder" ? "/" : "");
  let shared = first.name.length;
  for (const { name } of others) {
    while (name.slice(0, shared).toLowerCase() !== first.name.slice(0, shared).toLowerCase()) shared -= 1;
  }
  return typed.slice(0, typed.length - start.length) + first.name.slice(0, Math.max(shared, start.length));
}
