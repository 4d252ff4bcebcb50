/*
 * Draws one provider as a line with a switch and, when opened, the fields to set it up. The parent
 * owns which row is open, and this row only asks for a change through `onOpen`. Whether the
 * provider is enabled, blocked or has a key is derived from the settings draft on each render.
 * `useStatus` puts that into a few words, and `ProviderDetails` picks the fields that suit the
 * kind of provider.
 */
import { ChevronRight } from "lucide-react";
import { useId } from "react";
import { PROVIDER_CATALOG, providerRefusal } from "../../../bridge/rules/models/providers";
import { classNames, Switch, TextField } from "../../shared/controls";
import { useDraft } from "../draft/useDraft";
import { KeyField } from "./KeyField";
import { ModelList } from "./ModelList";
import { OllamaFields } from "./OllamaFields";
import type { ProviderEntry } from "./providerRows";

/** One provider: whether it is used, and on request everything that can be set for it. */
export function ProviderRow({
  entry,
  isOpen,
  onOpen,
}: {
  entry: ProviderEntry;
  /**
   * Held by the page and not here, so that opening one row closes another.
   */
  isOpen: boolean;
  onOpen(isOpen: boolean): void;
}) {
  const { id, name, local } = entry;
  const { config, changeAdapter } = useDraft();
  // Ties the button to the region it opens. `aria-controls` is set only while the row is open,
  // because the region is not in the document otherwise.
  const details = useId();
  // A provider without an adapter, or one whose `enabled` is unset, counts as off.
  const isEnabled = config.adapters?.[id]?.enabled === true;
  // Blocking is worked out apart from `enabled`, so a cloud provider keeps its switch position
  // while local-only mode is on and is usable again once the mode is turned off.
  const isBlocked = config.localOnly === true && !local;
  const status = useStatus(entry, isEnabled, isBlocked);
  return (
    <li aria-label={name}>
      <div className={classNames("flex items-center gap-3 pr-3", isBlocked && "opacity-60")}>
        <button
          type="button"
          aria-expanded={isOpen}
          aria-controls={isOpen ? details : undefined}
          onClick={() => onOpen(!isOpen)}
          className="flex h-10 min-w-0 flex-1 items-center gap-2 rounded-md pl-2.5 text-left hover:bg-ink/3"
        >
          <ChevronRight
            size={14}
            aria-hidden
            className={classNames("shrink-0 text-faint transition-transform", isOpen && "rotate-90")}
          />
          <span className={classNames("truncate", isEnabled ? "font-medium" : "text-soft")}>{name}</span>
          <span
            className={classNames(
              "ml-auto shrink-0 text-secondary",
              isEnabled && providerRefusal(id, config) === "no-key" ? "text-amber-800" : "text-faint",
            )}
          >
            {status}
          </span>
        </button>
        <Switch
          label={name}
          hideLabel
          tip={`${isEnabled ? "Disable" : "Enable"} ${name}`}
          checked={isEnabled}
          onChange={(enabled) => {
            // Only `enabled` changes, so a key and pins entered earlier are back when the provider
            // is switched on again. Switching off leaves an open row open, with just its
            // description inside.
            changeAdapter(id, (adapter) => ({ ...adapter, enabled }));
            // What it needs next stands inside.
            if (enabled) onOpen(true);
          }}
        />
      </div>
      {isOpen && (
        <div id={details} className="flex flex-col gap-4 pt-1 pr-3 pb-5 pl-8">
          <p className="line-clamp-2 text-soft">{entry.desc}</p>
          {isEnabled && <ProviderDetails entry={entry} isBlocked={isBlocked} />}
        </div>
      )}
    </li>
  );
}

/**
 * The first match wins, so the order matters: a disabled cloud provider reads "Off" even in
 * local-only mode, and an enabled one reads as blocked whether or not it has a key.
 */
function useStatus({ id, keyless }: ProviderEntry, isEnabled: boolean, isBlocked: boolean): string {
  // Has to come before the early returns, as React needs the same hooks to run on each render.
  const { config } = useDraft();
  if (!isEnabled) return "Off";
  if (isBlocked) return "Blocked by local-only mode";
  if (keyless) return "No key needed";
  // Tested for truth, because clearing the key field stores an empty string and that must read as
  // no key.
  return config.adapters?.[id]?.apiKey ? "Key stored" : "No key yet";
}

/**
 * Mounted only while the row is open and the provider enabled. That matters for the key field:
 * React applies `autoFocus` on mounting, so the cursor lands there when a provider without a key
 * is opened or switched on.
 */
function ProviderDetails({ entry, isBlocked }: { entry: ProviderEntry; isBlocked: boolean }) {
  const { id, name, keyless, local, custom } = entry;
  const { config, changeAdapter } = useDraft();
  // The address field shows for custom providers and for local ones other than Ollama, which has
  // its own in `OllamaFields`. Clearing it stores undefined, not an empty string.
  const { apiKey = "", baseUrl = "" } = config.adapters?.[id] ?? {};
  return (
    <>
      {isBlocked && (
        <p className="text-secondary text-soft">
          Local-only mode is on, so this provider is never called. Its key stays stored.
        </p>
      )}
      {!keyless && (
        <KeyField
          label="API Key"
          placeholder={`Enter your ${name} key`}
          value={apiKey}
          autoFocus={apiKey === ""}
          onValue={(key) => changeAdapter(id, (adapter) => ({ ...adapter, apiKey: key }))}
        />
      )}
      {(custom || (local && id !== "ollama")) && (
        <TextField
          label={custom ? "Base URL" : "Server URL"}
          placeholder={PROVIDER_CATALOG[id]?.baseUrl ?? "https://example.com/v1"}
          value={baseUrl}
          onChange={({ target: { value } }) =>
            changeAdapter(id, (adapter) => ({ ...adapter, baseUrl: value || undefined }))
          }
        />
      )}
      <ModelList entry={entry} isBlocked={isBlocked} />
      {id === "ollama" && <OllamaFields />}
    </>
  );
}
