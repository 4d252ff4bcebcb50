import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { Switch } from "../../shared/controls";
import { chatModelOf } from "../../shared/models";
import { SettingsInfoToggle, SettingsSection } from "../blocks";
import { useDraft } from "../draft/useDraft";
import { CustomProviderForm } from "./CustomProviderForm";
import { LocalServers } from "./LocalServers";
import { buildProviderRows, sortedRows } from "./providerRows";
import { ProviderRow } from "./ProviderRow";

/** Which services the assistant may use, with the user's keys and the models that menus offer. */
export function ProvidersPage() {
  const { config } = useDraft();
  const adapters = config.adapters ?? {};
  // Who has no model yet begins with a key: its field is open.
  const [open, setOpen] = useState(() => (chatModelOf(config) ? null : (config.provider ?? "google")));
  const list = useRef<HTMLUListElement>(null);
  // A row that is switched on or off stays where the user has found it.
  const [unused] = useState(
    () => new Set(buildProviderRows(adapters).flatMap(({ id }) => (adapters[id]?.enabled ? [] : [id]))),
  );
  return (
    <div className="flex flex-col gap-7">
      <LocalOnly />
      <LocalServers
        onAdopt={(id) => {
          flushSync(() => setOpen(id));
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

function LocalOnly() {
  const { config, change } = useDraft();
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
          Every model call and every embedding stays on this computer: chat, subagents, handwriting and LaTeX,
          paper ingestion and library search. Cloud providers are refused before a request is built, and a
          cloud embedder is replaced by the local one (the library is then re-indexed locally). It does not
          switch off the network <b>tools</b> — web search, paper download, the academic indexes, Wolfram and
          MCP servers — which send the query the assistant writes, not your project.
        </p>
      </SettingsInfoToggle>
    </div>
  );
}
