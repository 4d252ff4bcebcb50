/*
 * Draws one project as a list item that opens on a press and carries a menu of further actions.
 * Two pieces of local state steer it: whether the name is being edited, which swaps the whole row
 * for the rename form, and whether removal has been asked for once. The row changes no project
 * itself; it passes each choice to the callbacks it was given.
 */
import { ChevronRight, Ellipsis, TriangleAlert } from "lucide-react";
import { useState } from "react";
import type { ProjectRecord } from "../../../bridge/projects";
import { classNames, IconButton } from "../../shared/controls";
import { Menu, type MenuEntry } from "../../shared/menus";
import { ProjectRename } from "./ProjectRename";
import { initialLetter, projectTimeText, relativeTime, shortenPath } from "./projectTexts";

interface ProjectRowProps {
  project: ProjectRecord;
  isMissing: boolean;
  /** Stands out, with a word for what a press does. */
  featured?: "Open" | "Return";
  onActivate(): void;
  /**
   * Not called with an empty name: the row drops that as if the edit had been cancelled.
   */
  onRename(name: string): void;
  onRelocate(): void;
  onDelete(): void;
  onReveal?(): void;
}

export function ProjectRow({ project, isMissing, featured, onActivate, ...on }: ProjectRowProps) {
  // "done" shows the same row as "no" but lets the name button take the focus when it mounts
  // again. With a single resting state, either each row would grab the focus when first drawn, or
  // the focus would be lost after an edit.
  const [rename, setRename] = useState<"no" | "running" | "done">("no");
  // Removal takes two presses: the first sets this and swaps the menu entry for the confirming
  // one. Each opening or closing of the menu clears it, so a half-made choice never waits for the
  // next time.
  const [isArmed, setIsArmed] = useState(false);

  // Built anew on each render, so arming the removal changes the entry at once. Without onReveal
  // its place holds undefined.
  const entries: MenuEntry[] = [
    { label: "Rename", onSelect: () => setRename("running") },
    on.onReveal && { label: "Reveal in Explorer", onSelect: on.onReveal },
    { label: "Change folder…", onSelect: on.onRelocate },
    "divider",
    isArmed
      ? { label: "Remove — click to confirm", danger: true, onSelect: on.onDelete }
      : { label: "Remove from list", stay: true, onSelect: () => setIsArmed(true) },
    { heading: "Removing forgets the project here. Nothing on disk is deleted." },
  ];

  // Shared by both forms of the row, so the letter keeps its look while the name is edited.
  const letter = (
    <span
      aria-hidden
      className={classNames(
        "flex shrink-0 items-center justify-center font-semibold",
        featured
          ? "size-12 rounded-xl bg-ink text-xl text-paper"
          : "size-8 rounded-lg bg-desk text-soft group-hover:bg-hairline",
        isMissing && "opacity-45",
      )}
    >
      {initialLetter(project.name)}
    </span>
  );

  // Replaces the entire row, not just the name, because the normal row's button spreads over its
  // whole area and would cover the form.
  if (rename === "running") {
    return (
      <li className={classNames("flex items-center gap-3", featured ? "p-4" : "px-3 py-2")}>
        {letter}
        <ProjectRename
          name={project.name}
          onSave={(name) => {
            // The form closes before the outcome of the rename is known, so the row shows the old
            // name until a new record arrives.
            setRename("done");
            if (name !== "") on.onRename(name);
          }}
          onCancel={() => setRename("done")}
        />
      </li>
    );
  }
  // The item is positioned so that the name button's ::after box, stretched to all edges, fills it
  // and makes the whole row pressable. The time and the menu button are positioned too and come
  // later, so they lie above that box and keep their own hover and clicks. The badge, the chevron
  // and "Locate…" are not, so a press on them reaches the name button.
  return (
    <li
      className={classNames(
        "group relative flex items-center gap-3",
        featured
          ? "rounded-xl border border-edge bg-page p-4 shadow-xs hover:border-faint"
          : "rounded-lg px-3 py-2 hover:bg-ink/4",
      )}
    >
      {letter}
      <div className="min-w-0 flex-1">
        <button
          type="button"
          data-project
          // The focus comes back from the field that took this button's place.
          autoFocus={rename === "done"}
          data-tip={isMissing ? "Folder not found — choose where it is now" : project.last_path}
          onClick={onActivate}
          className={classNames(
            "block max-w-full truncate text-left font-medium outline-none after:absolute after:inset-0 after:rounded-[inherit] focus-visible:after:outline-2 focus-visible:after:outline-emerald-600",
            featured ? "text-[15px] after:rounded-xl" : "after:rounded-lg",
          )}
        >
          {project.name}
        </button>
        {isMissing ? (
          <p className="flex items-center gap-1.5 text-secondary text-amber-800">
            <TriangleAlert size={13} aria-hidden />
            Folder not found <span className="underline">Locate…</span>
          </p>
        ) : (
          <p className="truncate font-mono text-[11.5px] text-faint">
            {shortenPath(project.last_path, featured ? 50 : 64)}
          </p>
        )}
      </div>
      <time
        data-tip={projectTimeText(project.updated_at)}
        className="relative shrink-0 text-secondary text-faint tabular-nums max-md:hidden"
      >
        {relativeTime(project.updated_at)}
      </time>
      <Menu entries={entries} align="end" onOpenChange={() => setIsArmed(false)}>
        <IconButton
          icon={Ellipsis}
          label="Project actions"
          small
          className="relative opacity-0 group-focus-within:opacity-100 group-hover:opacity-100 aria-expanded:opacity-100 pointer-coarse:opacity-100"
        />
      </Menu>
      {featured ? (
        <span
          aria-hidden
          className="rounded-full bg-emerald-700 px-3 py-1 text-secondary font-medium text-white"
        >
          {isMissing ? "Locate" : featured}
        </span>
      ) : (
        <ChevronRight size={16} aria-hidden className="shrink-0 text-edge group-hover:text-faint" />
      )}
    </li>
  );
}
