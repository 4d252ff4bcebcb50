import { SettingsDialog } from "../../settings";
import { closeSettings, useSettings } from "./useSettings";

/** The settings dialog, above the home as above the workspace. */
export function Settings() {
  const page = useSettings((state) => state.page);
  return page && <SettingsDialog initialTab={page} onClose={closeSettings} />;
}
