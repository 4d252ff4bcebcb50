/*
 * Takes the details of a provider that the user adds and writes them into the settings draft as a
 * new adapter. Typing goes through `set` into one form object, and nothing reaches the draft until
 * the form is submitted. `add` then turns the id into a plain key, refuses it if it is taken, and
 * otherwise stores the adapter and empties the form.
 */
import { useState, type SubmitEvent } from "react";
import type { ProviderApi } from "../../../bridge/assistant";
import { isBuiltIn, PROVIDER_API_KINDS } from "../../../bridge/rules/models/providers";
import { Button, SelectField, TextField } from "../../shared/controls";
import { SettingsSection } from "../blocks";
import { useDraft } from "../draft/useDraft";
import { KeyField } from "./KeyField";

/**
 * Doubles as the type of the form and as the state it returns to after an add. The cast keeps
 * `api` as wide as `ProviderApi`, so that any other shape can be chosen later.
 */
const EMPTY = { id: "", name: "", baseUrl: "", api: "openai-completions" as ProviderApi, apiKey: "" };

/** Adds an endpoint that is not in the list. */
export function CustomProviderForm() {
  const { config, changeAdapter } = useDraft();
  const [form, setForm] = useState(EMPTY);
  const [error, setError] = useState("");
  const set = (change: Partial<typeof EMPTY>): void => setForm((all) => ({ ...all, ...change }));

  function add(event: SubmitEvent): void {
    event.preventDefault();
    // The id becomes the key in `config.adapters`, so each character outside a-z, 0-9 and the
    // hyphen turns into a hyphen: " Lab Box_2 " is stored as "lab-box-2".
    const id = form.id
      .trim()
      .toLowerCase()
      .replace(/[^a-z0-9-]/g, "-");
    // Checked on the converted id, as "Lab Box" and "lab-box" end up as the same key. Returning
    // here leaves the form filled in, so the user only has to change the id.
    if (isBuiltIn(id) || Object.hasOwn(config.adapters ?? {}, id)) {
      return setError(`"${id}" already exists. Pick another id, or edit the existing row above.`);
    }
    const baseUrl = form.baseUrl.trim();
    // `catalog` is what makes `buildProviderRows` list the entry; without it the adapter would be
    // stored but get no row. A blank name falls back to the id, and a blank key is stored as
    // undefined.
    changeAdapter(id, () => ({
      enabled: true,
      apiKey: form.apiKey || undefined,
      baseUrl,
      catalog: { name: form.name.trim() || id, api: form.api, baseUrl, prefixCaching: "fixed" },
    }));
    setForm(EMPTY);
    setError("");
  }

  return (
    <SettingsSection title="Add a custom provider">
      <p className="text-soft">
        Any endpoint that speaks one of the API shapes below. It joins the list above and can be pinned to a
        tier or a role like any other.
      </p>
      <form onSubmit={add} className="grid grid-cols-2 gap-2">
        <TextField
          label="Id"
          hideLabel
          placeholder="id (e.g. lab-box)"
          error={error}
          value={form.id}
          onChange={(event) => set({ id: event.target.value })}
        />
        <TextField
          label="Display name"
          hideLabel
          placeholder="Display name"
          value={form.name}
          onChange={(event) => set({ name: event.target.value })}
        />
        <TextField
          label="Base URL"
          hideLabel
          placeholder="https://example.com/v1"
          value={form.baseUrl}
          onChange={(event) => set({ baseUrl: event.target.value })}
        />
        <SelectField
          label="API shape"
          hideLabel
          value={form.api}
          onChange={(event) => set({ api: event.target.value as ProviderApi })}
        >
          {PROVIDER_API_KINDS.filter((api) => api !== "google-genai").map((api) => (
            <option key={api}>{api}</option>
          ))}
        </SelectField>
        <KeyField
          label="Key of the new provider"
          hideLabel
          placeholder="API key (leave blank for a local server)"
          value={form.apiKey}
          onValue={(apiKey) => set({ apiKey })}
        />
        <Button
          type="submit"
          disabled={form.id.trim() === "" || form.baseUrl.trim() === ""}
          className="justify-self-start"
        >
          Add provider
        </Button>
      </form>
    </SettingsSection>
  );
}
