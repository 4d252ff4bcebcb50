/*
 * Edits a working copy of the configuration in a dialog with a rail of pages on the left and the
 * chosen page on the right. The draft hook loads the configuration and holds two copies, as loaded
 * and as edited; the pages reach the edited one through DraftContext, so they can be drawn only
 * once loading has succeeded. Until then the pane shows a loading state, or the problem with a
 * button that loads again. Edits from a page flow back into the draft, which tells the rail where
 * something is unsaved and blocks saving while a model choice stands refused.
 */
import { Activity, useMemo, useState, type ComponentType } from "react";
import { messageOf } from "../shared/bridge/bridge";
import { Button, classNames } from "../shared/controls";
import { confirmAction, Dialog } from "../shared/dialogs";
import { notice } from "../shared/notices";
import { EmptyState, PaneLoading } from "../shared/status";
import { AboutPage } from "./about/AboutPage";
import { SettingsInfoToggle } from "./blocks";
import { DraftContext, useConfigurationDraft, type Draft } from "./draft/useDraft";
import { LatexPage } from "./latex/LatexPage";
import { ProvidersPage } from "./providers/ProvidersPage";
import { settingsSections, type SettingsPage } from "./sections";

/**
 * Typed as a full Record, so a new page id in SettingsPage does not compile until a component is
 * named for it here.
 */
const PAGES: Record<SettingsPage, ComponentType<{ isFirst: boolean }>> = {
  latex: LatexPage,
  providers: ProvidersPage,
  about: AboutPage,
};

/** The settings of the application. What the user edits is written when they save, and only then. */
export default function SettingsDialog({
  initialTab,
  onClose,
}: {
  initialTab: SettingsPage;
  onClose(): void;
}) {
  const [page, showPage] = useState(initialTab);
  const [isSaving, setIsSaving] = useState(false);
  const draft = useConfigurationDraft();
  // The hook returns a new object on each render, so its members are taken out singly. The
  // callbacks among them keep their identity, which lets the memo below hold; depending on `draft`
  // itself would rebuild the context value every time.
  const { copies, problem, unsaved, pinErrors, change, changeAdapter, checkPin } = draft;
  // Null until the copies are loaded, and that null is what selects the loading or problem pane
  // below. Switching pages or starting a save changes none of the dependencies, so users of the
  // context are not redrawn for it. `showPage` is a state setter, whose identity React keeps, and
  // need not be listed.
  const shared = useMemo<Draft | null>(
    () => copies && { config: copies.now, change, changeAdapter, pinErrors, checkPin, showPage },
    [copies, change, changeAdapter, pinErrors, checkPin],
  );

  async function save(): Promise<void> {
    setIsSaving(true);
    try {
      // The dialog closes only after the write has succeeded. A failure leaves the draft
      // untouched, so the user can try again with the edits still in place.
      await draft.save();
      onClose();
    } catch (error) {
      notice(`Failed to save settings. ${messageOf(error)}`);
      // Reset only on failure, since after a successful save the dialog has already been told to
      // close.
      setIsSaving(false);
    }
  }

  /** "Cancel" says what it does; the other ways out ask first. */
  async function leave(): Promise<void> {
    const question = "Your changes are not saved. Close the settings anyway?";
    // With nothing unsaved the question is skipped and the dialog closes at once. With `unsaved`
    // holding "latex", for example, a declined question returns here and the draft stays open.
    if (unsaved.size > 0 && !(await confirmAction(question, "Close without saving", { danger: true })))
      return;
    onClose();
  }

  return (
    <Dialog
      title="Settings"
      onClose={() => void leave()}
      width="h-[90vh] max-h-[800px]! w-[940px]"
      flush
      keepOpen
      actions={
        <>
          <div className="mr-auto flex min-w-0 flex-wrap items-center gap-1 text-secondary text-faint">
            Only you can read the file with your keys.
            <SettingsInfoToggle label="How your keys and traffic are handled">
              <p>
                Your keys stand in a file in Quillmar’s own folder that only your user account can read. Each
                goes to the provider that it belongs to, and nowhere else.
              </p>
              <p>
                API traffic goes straight to the provider you configured, with no proxy in between. A local
                model’s traffic never leaves this machine.
              </p>
            </SettingsInfoToggle>
          </div>
          <Button onClick={onClose}>Cancel</Button>
          <Button
            look="solid"
            busy={isSaving}
            disabled={!copies || Object.keys(pinErrors).length > 0}
            onClick={() => void save()}
          >
            {isSaving ? "Saving…" : "Save"}
          </Button>
        </>
      }
    >
      <div className="flex min-h-0 flex-1">
        <Rail page={page} unsaved={unsaved} onShow={showPage} />
        {shared ? (
          <DraftContext value={shared}>
            {settingsSections.map((section) => {
              // Each section's page is rendered, not just the current one. Activity hides the
              // others but keeps their state, so half-typed input survives a change of page; their
              // effects are cleaned up while hidden and run again when shown. `isFirst` compares
              // with the tab the dialog was opened on, not with the current page.
              const Page = PAGES[section.id];
              return (
                <Activity key={section.id} mode={section.id === page ? "visible" : "hidden"}>
                  <section
                    aria-label={section.title}
                    className="@container min-w-0 flex-1 overflow-y-auto px-6 py-5"
                  >
                    <h3 className="text-[16px] font-semibold">{section.title}</h3>
                    <p className="mb-5 text-soft">{section.blurb}</p>
                    <Page isFirst={section.id === initialTab} />
                  </section>
                </Activity>
              );
            })}
          </DraftContext>
        ) : (
          <div className="min-w-0 flex-1">
            {problem ? (
              <EmptyState
                tone="problem"
                title="Your settings could not be read"
                actions={<Button onClick={() => void draft.load()}>Try again</Button>}
              >
                {problem}
              </EmptyState>
            ) : (
              <PaneLoading label="Loading settings" variant="lines" />
            )}
          </div>
        )}
      </div>
    </Dialog>
  );
}

/**
 * Holds no state: the dialog owns the current page, and a click only reports the id. The dot
 * follows `unsaved`, which is worked out from the latex and providers values alone, so the about
 * page does not get one.
 */
function Rail({
  page,
  unsaved,
  onShow,
}: {
  page: SettingsPage;
  unsaved: ReadonlySet<SettingsPage>;
  onShow(page: SettingsPage): void;
}) {
  return (
    <nav
      aria-label="Settings"
      className="flex w-[200px] shrink-0 flex-col gap-0.5 overflow-y-auto border-r border-hairline bg-desk p-2"
    >
      {settingsSections.map(({ id, title }) => (
        <button
          key={id}
          type="button"
          aria-current={id === page ? "page" : undefined}
          onClick={() => onShow(id)}
          className={classNames(
            "flex h-8 items-center gap-2 rounded-md px-2.5 text-left pointer-coarse:h-10",
            id === page ? "bg-page font-medium shadow-xs" : "text-soft hover:bg-ink/5 hover:text-ink",
          )}
        >
          {title}
          {unsaved.has(id) && (
            <span
              role="img"
              aria-label="Unsaved changes"
              data-tip="Unsaved changes"
              className="size-1.5 rounded-full bg-emerald-600"
            />
          )}
        </button>
      ))}
    </nav>
  );
}
