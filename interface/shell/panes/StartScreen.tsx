/*
 * Draws the screen with ways to begin: two large tiles for new documents and a row of smaller
 * buttons for the other choices. Both lists have the same shape and are built anew on each render
 * from the create handlers and the functions that open things. An entry's accent picks its colours
 * from the shared palette, and an entry without a function to run is left out, so the screen
 * offers just what can be done.
 */
import { BookText, FileCode, FolderOpen, Globe, Notebook, NotebookPen, type LucideIcon } from "lucide-react";
import type { ComponentType } from "react";
import { accentPalette, type AccentName } from "../../shared/accents/accents";
import { Button, classNames } from "../../shared/controls";
import { TexGlyph } from "../../shared/icons/TexGlyph";
import { createHandlers } from "../create/useNewDocument";
import { chooseFile, openBrowser } from "../workspace/openThings";

interface StartAction {
  label: string;
  /**
   * Only a size is passed when it is drawn, which lets TexGlyph stand beside the lucide icons.
   */
  icon: LucideIcon | ComponentType<{ size?: number }>;
  accent: AccentName;
  /**
   * When undefined, the entry is not drawn at all, rather than shown disabled.
   */
  run?: () => void;
}

/** What the workspace offers while no tab is open. */
export function StartScreen() {
  const create = createHandlers();
  // The label doubles as the React key, so it has to be unique within its list; the same holds for
  // the buttons below.
  const tiles: StartAction[] = [
    { label: "New notebook", icon: NotebookPen, accent: "violet", run: create.notebook },
    { label: "New LaTeX document", icon: TexGlyph, accent: "emerald", run: create.latex },
  ];
  // The file chooser is wrapped to drop its result, as a click handler has no use for it.
  const buttons: StartAction[] = [
    { label: "Open a file…", icon: FolderOpen, accent: "rose", run: () => void chooseFile() },
    { label: "New Jupyter notebook", icon: Notebook, accent: "violet", run: create.jupyter },
    { label: "New markdown note", icon: BookText, accent: "amber", run: create.markdown },
    { label: "New script", icon: FileCode, accent: "sky", run: create.code },
    { label: "Browser", icon: Globe, accent: "teal", run: openBrowser },
  ];
  return (
    <div className="m-auto flex max-w-xl flex-col items-center gap-6 p-6 text-center">
      <header className="flex flex-col gap-1">
        <h1 className="text-lg font-semibold">Nothing open</h1>
        <p className="text-soft">Write by hand and get LaTeX, or open a file from the explorer.</p>
      </header>
      <div className="flex gap-3">
        {tiles.map(
          ({ label, icon: Icon, accent, run }) =>
            run && (
              <button
                key={label}
                type="button"
                onClick={run}
                className={classNames(
                  "flex h-28 w-48 flex-col items-center justify-center gap-3 rounded-xl border font-medium hover:shadow-md",
                  accentPalette[accent].soft,
                )}
              >
                <span className={accentPalette[accent].icon}>
                  <Icon size={28} />
                </span>
                {label}
              </button>
            ),
        )}
      </div>
      <div className="flex flex-wrap justify-center gap-2">
        {buttons.map(
          ({ label, icon: Icon, accent, run }) =>
            run && (
              <Button key={label} look="quiet" onClick={run}>
                <span className={accentPalette[accent].icon}>
                  <Icon size={16} />
                </span>
                {label}
              </Button>
            ),
        )}
      </div>
    </div>
  );
}
