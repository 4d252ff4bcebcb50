/*
 * Renders the pinned files as a row of chips, each with an icon for its type, its name and a
 * button to remove it. It holds no state: a click hands the file's path to `onRemove`, and the
 * chip goes away once the caller passes a shorter `files`. The path is also the React key, so
 * `files` should hold each path once.
 */
import { FileText, Image, Sheet, X, type LucideIcon } from "lucide-react";
import type { ContextFile } from "./contextFiles";

/**
 * Typed by the union in `ContextFile`, so a new type does not compile until it has an icon here.
 */
const ICONS: Record<ContextFile["type"], LucideIcon> = {
  pdf: FileText,
  image: Image,
  data: Sheet,
  text: FileText,
};

/** The files that go with the next messages. */
export function PinnedFiles({
  files,
  onRemove,
}: {
  files: readonly ContextFile[];
  onRemove(path: string): void;
}) {
  if (files.length === 0) return null;
  return (
    <ul aria-label="Attached files" className="flex flex-wrap gap-1.5">
      {files.map(({ name, path, type }) => {
        const Icon = ICONS[type];
        return (
          <li
            key={path}
            data-tip={path}
            className="flex h-6 max-w-56 items-center gap-1.5 rounded-md border border-hairline bg-page pl-1.5 text-secondary"
          >
            <Icon
              size={12}
              aria-hidden
              className={type === "pdf" ? "shrink-0 text-rose-600" : "shrink-0 text-faint"}
            />
            <span className="truncate">{name}</span>
            <button
              type="button"
              aria-label={`Remove ${name}`}
              onClick={() => onRemove(path)}
              className="grid size-5 shrink-0 place-items-center rounded text-faint hover:text-ink"
            >
              <X size={12} aria-hidden />
            </button>
          </li>
        );
      })}
    </ul>
  );
}
