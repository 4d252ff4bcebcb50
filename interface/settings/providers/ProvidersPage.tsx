/*
 * Lays out the provider settings: the local-only switch, the scan for local servers, the list of
 * providers and the form for a custom one. The parts do not talk to each other directly but share
 * the settings draft, so a change in one shows in the others. The page itself holds which row is
 * open and which providers were off when it was mounted, the latter to keep the order of the list
 * steady.
 */
import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { resolveChatModel } from "../../../bridge/rules/models/routing";
import { Switch } from "../../shared/controls";
import { chatModelOf } from "../../shared/models";
import { SettingsInfoToggle, SettingsSection } from "../blocks";
import { useDraft } from "../draft/useDraft";
import { CustomProviderForm } from "./CustomProviderForm";
import { LocalServers } from "./LocalServers";
import { buildProviderRows, sortedRows } from "./providerRows";
import { ProviderRow } from "./ProviderRow";

/** Which services the assistant may use, with the user's keys and the models that menus offer. */
export function ProvidersPage({ isFirst }: { isFirst: boolean }) {
  const { config } = useDraft();
  // Stays undefined in the config until something is stored, while the row builders need an
  // object.
  const adapters = config.adapters ?? {};
  // Who is led here has no model yet, or one that did not answer: what it needs is open.
  const [open, setOpen] = useState(() =>
    isFirst || !chatModelOf(config) ? resolveChatModel(config).provider : null,
  );
  // Lets the adopt handler below find the opened row in the document, as the rows hand out no refs
  // of their own.
  const list = useRef<HTMLUListElement>(null);
  // A row that is switched on or off stays where the user has found it.
  const [unused] = useState(
    () => new Set(buildProviderRows(adapters).flatMap(({ id }) => (adapters[id]?.enabled ? [] : [id]))),
  );
  // The set of unused ids is never updated after mounting. A custom provider added later is
  // therefore not in it and is sorted among those in use, which places it above the ones that were
  // off.
  return (
    <div className="flex flex-col gap-7">
      <LocalOnly />
      <LocalServers
        onAdopt={(id) => {
          // React would otherwise put off the render until this handler has returned, and the
          // query on the next line would find the row that was open before, or none.
          flushSync(() => setOpen(id));
          // `open` holds a single id, so at most one row is expanded. If no row carries the id,
          // nothing is scrolled.
          list.current?.querySelector("[aria-expanded=true]")?.scrollIntoView({ block: "center" });
        }}
      />
      <ul
        ref={list}
        aria-label="Providers"
        className="flex flex-col divide-y divide-hairline rounded-lg border border-hairline bg-page"
      >
        {sortedRows(adapters, unused).map((entry) => (
          <ProviderRow
            key={entry.id}
            entry={entry}
            isOpen={entry.id === open}
            onOpen={(isOpen) => setOpen(isOpen ? entry.id : null)}
          />
        ))}
      </ul>
      <CustomProviderForm />
      <SettingsSection title="Your keys, your models">
        <p className="text-soft">
          Enabled providers are pooled in the chat's model menu. Requests go straight from this computer to
          the provider you pick — there is no Quillmar server in between, and no account is needed. A local
          model never sends anything off this machine.
        </p>
      </SettingsSection>
    </div>
  );
}

/**
 * Sets one flag in the draft and leaves each provider's own `enabled` alone. The rows read the
 * flag from the same draft and dim the providers that are not local.
 */
function LocalOnly() {
  const { config, change } = useDraft();
  // An unset flag counts as off, the same test that the rows use to decide whether they are
  // blocked.
  const isOn = config.localOnly === true;
  return (
    <div className="flex flex-wrap items-start gap-x-1 gap-y-2">
      <Switch
        label="Local-only mode"
        tip={isOn ? "Turn local-only mode off" : "Turn local-only mode on"}
        hint={
          isOn
            ? "On — nothing you write, attach or index is sent to a cloud model."
            : "Off — any provider you enable below may be used."
        }
        checked={isOn}
        onChange={(localOnly) => change((draft) => ({ ...draft, localOnly }))}
      />
      <SettingsInfoToggle label="What local-only mode covers">
        <p>
          Every model call stays on this computer: chat, handwriting and LaTeX. Cloud providers are refused
          before a request is built. It does not switch off the network: web pages that you open, previews of
          links and scripts that you run still reach it.
        </p>
      </SettingsInfoToggle>
    </div>
  );
}
