/*
 * Holds which settings page is open and lets any module open or close it. Opening waits for the
 * dialog's code, so the page is set only once it can be shown; if loading fails, the page stays as
 * it was and a notice tells why.
 */
import { create } from "zustand";
import { SettingsDialog, type SettingsPage } from "../../settings";
import { messageOf } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";

/** The page of the settings that is open, or null. */
export const useSettings = create<{ page: SettingsPage | null }>(() => ({ page: null }));

export function openSettings(page: SettingsPage): void {
  SettingsDialog.preload().then(
    () => useSettings.setState({ page }),
    (error: unknown) => notice(`The settings could not be loaded. ${messageOf(error)}`),
  );
}

export function closeSettings(): void {
  useSettings.setState({ page: null });
}
