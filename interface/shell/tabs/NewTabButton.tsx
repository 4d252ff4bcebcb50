/*
 * Puts a plus button at the end of the tabs that opens the file picker for all kinds in
 * `documentKindOrder`. Below the picker's own content stands a footer with what is not a project
 * file: a chat, the browser, a terminal and the user's quick links. Files go through the picker's
 * `onOpenFile`, while the footer's entries call their open functions themselves and close the
 * picker on their own.
 */
import { Plus, SquareTerminal } from "lucide-react";
import { accentPalette } from "../../shared/accents/accents";
import { IconButton } from "../../shared/controls";
import { AppLogo } from "../../shared/icons/AppLogo";
import { openNewChat } from "../chat/useChatHost";
import { createHandlers } from "../create/useNewDocument";
import { documentKindOrder } from "../picker/documentKinds";
import { FileKindPicker } from "../picker/FileKindPicker";
import { PickerEntry } from "../picker/PickerEntry";
import { useQuickLaunch } from "../sidebar/useQuickLaunch";
import { openBrowser, openFile, openTerminal, openUrl } from "../workspace/openThings";

/** The end of the tab strip: everything that can stand in a new tab. */
export function NewTabButton({ projectPath }: { projectPath: string }) {
  // The footer is passed as a component, not as an element, so that the picker can give it the
  // `onClose` it needs.
  return (
    <FileKindPicker
      kinds={documentKindOrder}
      heading="New Tab / Quick Launch"
      projectPath={projectPath}
      onOpenFile={openFile}
      createHandlers={createHandlers()}
      RootFooter={OtherTabs}
    >
      <IconButton icon={Plus} label="New Workspace / Document" />
    </FileKindPicker>
  );
}

/** What is no document of the project. */
function OtherTabs({ onClose }: { onClose(): void }) {
  // The same store as in the sidebar, so a link added or removed there shows here as well.
  const { items } = useQuickLaunch();
  // Takes an action and returns the click handler for it, so every entry closes the picker in the
  // same way.
  const choose = (run: () => void) => () => {
    // Closing comes first, so the picker has already been told to go when the action opens
    // something new.
    onClose();
    run();
  };
  // The section of quick links, with its heading and dividing line, is left out entirely when
  // there are none. A long list scrolls within its own height and leaves the three fixed entries
  // in place.
  return (
    <div className="mt-1.5 border-t border-hairline pt-1.5">
      <PickerEntry
        glyph={<AppLogo size={20} />}
        chip={accentPalette.slate.chip}
        label="Quillmar chat"
        about="A new conversation in a tab"
        onClick={choose(openNewChat)}
      />
      <PickerEntry
        glyph="🌐"
        chip={accentPalette.teal.chip}
        label="Browser"
        about="Chromium Web Search"
        onClick={choose(openBrowser)}
      />
      <PickerEntry
        glyph={<SquareTerminal size={16} strokeWidth={1.75} />}
        chip={accentPalette.slate.chip}
        label="Terminal"
        about="Shell in the project root"
        onClick={choose(openTerminal)}
      />
      {items.length > 0 && (
        <section aria-label="Quick Links" className="mt-1.5 border-t border-hairline pt-1.5">
          <h3 className="px-2 py-1 text-secondary font-medium text-faint">Quick Links</h3>
          <div className="max-h-40 overflow-y-auto">
            {items.map((item) => (
              <PickerEntry
                key={item.id}
                glyph={item.emoji}
                chip="bg-desk"
                label={item.label}
                onClick={choose(() => openUrl(item.url))}
              />
            ))}
          </div>
        </section>
      )}
    </div>
  );
}
