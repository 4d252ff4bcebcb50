/*
 * Draws the popup of file suggestions above the composer while a mention is typed. It holds no
 * state of its own: the query, the results, the search flag and the highlighted row come in
 * through the mentions object. Hovering writes the row's index back with setActive, and a press
 * hands the row's file to the caller.
 */
import { FileText } from "lucide-react";
import { folderOf } from "../../../bridge/rules/paths";
import { classNames } from "../../shared/controls";
import { Spinner } from "../../shared/status";
import type { FoundFile, Mentions } from "./useMentions";

/** The files that the "@" being typed may mean. */
export function MentionList({
  id,
  mentions,
  onPick,
}: {
  /**
   * Names the listbox and prefixes the id of each option, so with "m" the third row is "m-2".
   */
  id: string;
  mentions: Mentions;
  /**
   * Gets the whole entry. The list neither changes the text nor closes itself, so both are left to
   * the caller.
   */
  onPick(file: FoundFile): void;
}) {
  const { typed, files, isSearching, active, setActive } = mentions;
  if (!typed || (files.length === 0 && !isSearching && typed.query === "")) return null;
  return (
    <div className="absolute inset-x-0 bottom-full z-20 mb-1.5 overflow-hidden rounded-lg border border-edge bg-page shadow-lg shadow-ink/10">
      <header className="flex items-center gap-2 border-b border-hairline px-2.5 py-1.5 text-secondary text-faint">
        <span className="flex-1 font-medium whitespace-nowrap text-soft">Point to a file</span>
        {isSearching && <Spinner size={12} />}
        <span className="truncate">↑↓ choose · Enter insert · Esc close</span>
      </header>
      {files.length === 0 ? (
        <p className="px-2.5 py-2 text-soft">{isSearching ? "Searching…" : "No matching files"}</p>
      ) : (
        <ul id={id} role="listbox" aria-label="Files" className="max-h-80 overflow-y-auto p-1">
          {files.map((file, index) => (
            <li
              key={file.path}
              id={`${id}-${index}`}
              role="option"
              aria-selected={index === active}
              onPointerEnter={() => setActive(index)}
              // On the press, which keeps the focus in the text.
              onMouseDown={(event) => {
                // The default action of a mouse press would move the focus away from the text
                // field.
                event.preventDefault();
                onPick(file);
              }}
              className={classNames(
                "flex items-center gap-2 rounded px-2 py-1",
                index === active && "bg-emerald-700/10",
              )}
            >
              <FileText size={14} aria-hidden className="shrink-0 text-faint" />
              <span className="min-w-0 truncate">{file.name}</span>
              <span className="min-w-0 shrink-[99] truncate text-secondary text-faint">
                {folderOf(file.path)}
              </span>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
