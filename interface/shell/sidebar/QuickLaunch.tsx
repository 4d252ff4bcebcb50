/*
 * Shows fixed tiles for the browser and four document kinds, followed by the links the user has
 * added. The links are read from the quick launch store, so adding one in the form or removing one
 * here redraws the grid without any passing of data between them. Only whether the form is open is
 * kept locally.
 */
import { Plus } from "lucide-react";
import { useState } from "react";
import { accentPalette } from "../../shared/accents/accents";
import { classNames, IconButton } from "../../shared/controls";
import { confirmAction } from "../../shared/dialogs";
import { openBrowser, openUrl } from "../workspace/openThings";
import { AddLinkForm } from "./AddLinkForm";
import { DocumentTile, LaunchTile } from "./DocumentTile";
import { removeQuickLaunch, useQuickLaunch, type QuickLaunchItem } from "./useQuickLaunch";

/** A browser, the project's documents by kind, and the user's own links. */
export function QuickLaunch({ projectPath }: { projectPath: string }) {
  // Subscribes to the whole store, which holds nothing but the items.
  const { items } = useQuickLaunch();
  // The form is mounted only while this is true, so closing it by the plus button also discards
  // what was typed.
  const [isAdding, setIsAdding] = useState(false);

  // Asks first, since the store writes each change to the browser's storage and offers no way to
  // take a removal back.
  async function remove({ id, label }: QuickLaunchItem): Promise<void> {
    if (await confirmAction(`Remove "${label}" from Quick Launch?`, "Remove")) removeQuickLaunch(id);
  }

  // The grid of links is hidden by `empty:hidden` when there are none; otherwise the column's gap
  // would leave a blank strip below the fixed tiles.
  return (
    <section aria-labelledby="quick-launch" className="flex flex-col gap-1.5">
      <header className="flex items-center justify-between">
        <h2 id="quick-launch" className="text-secondary font-medium text-faint">
          Quick launch
        </h2>
        <IconButton
          icon={Plus}
          label="Add app or website"
          small
          aria-expanded={isAdding}
          onClick={() => setIsAdding(!isAdding)}
        />
      </header>
      <div className="flex gap-1 *:flex-auto">
        <LaunchTile
          glyph="🌐"
          label="Browser"
          data-tip="Chromium Browser (Google Search)"
          className={classNames(accentPalette.teal.tile, accentPalette.teal.tileText)}
          onClick={openBrowser}
        />
        <DocumentTile kind="pdf" label="PDF" projectPath={projectPath} />
        <DocumentTile kind="code" label="Code" projectPath={projectPath} />
        <DocumentTile kind="markdown" label="Markdown" projectPath={projectPath} />
        <DocumentTile kind="jupyter" label="Jupyter" projectPath={projectPath} />
      </div>
      <div className="grid grid-cols-5 gap-1 empty:hidden">
        {items.map((item) => (
          <LaunchTile
            key={item.id}
            glyph={item.emoji}
            label={item.label}
            data-tip={`${item.label}\nRight-click to remove`}
            className="border-hairline bg-page text-soft hover:border-edge"
            onClick={() => openUrl(item.url)}
            onContextMenu={(event) => {
              // Keeps the browser's own context menu from opening over the confirmation.
              event.preventDefault();
              // The handler does not wait for the answer; the link stays in place until the user
              // agrees.
              void remove(item);
            }}
          />
        ))}
      </div>
      {isAdding && <AddLinkForm onClose={() => setIsAdding(false)} />}
    </section>
  );
}
