import { createContext, use, useCallback, useEffect, useState } from "react";
import type { AIConfig, ProviderAdapter } from "../../../bridge/assistant";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { changeAIConfig, readAIConfig } from "../../shared/models";
import { draftOf, unsavedPages, withEdits, withoutEntry } from "./edits";
import type { SettingsPage } from "../sections";

/** What the pages of the dialog share: the configuration as the user is changing it. */
export interface Draft {
  config: AIConfig;
  change(edit: (config: AIConfig) => AIConfig): void;
  changeAdapter(id: string, edit: (adapter: ProviderAdapter) => ProviderAdapter): void;
  /** Why the host refuses a chosen model, by the name of the field that chose it. */
  pinErrors: Readonly<Record<string, string>>;
  /** Has the host check a choice that was made. The field stays refused until it is changed again. */
  checkPin(field: string, pin: string): void;
  showPage(page: SettingsPage): void;
}

export const DraftContext = createContext<Draft | null>(null);

export function useDraft(): Draft {
  const draft = use(DraftContext);
  if (!draft) throw new Error("Pages of the settings stand inside their dialog.");
  return draft;
}

interface Copies {
  /** As it was loaded. */
  before: AIConfig;
  now: AIConfig;
}

/** Loads the configuration to be edited, and saves the edits. Null copies were not loaded. */
export function useConfigurationDraft() {
  const [copies, setCopies] = useState<Copies | null>(null);
  const [problem, setProblem] = useState("");
  const [pinErrors, setPinErrors] = useState<Record<string, string>>({});

  const load = useCallback(async () => {
    setProblem("");
    try {
      const before = draftOf(await readAIConfig());
      setCopies({ before, now: before });
    } catch (error) {
      setProblem(messageOf(error));
    }
  }, []);
  useEffect(() => void load(), [load]);

  const change = useCallback<Draft["change"]>(
    (edit) => setCopies((copies) => copies && { ...copies, now: edit(copies.now) }),
    [],
  );
  const changeAdapter = useCallback<Draft["changeAdapter"]>(
    (id, edit) =>
      change((config) => ({
        ...config,
        adapters: { ...config.adapters, [id]: edit(config.adapters?.[id] ?? {}) },
      })),
    [change],
  );
  const checkPin = useCallback((field: string, pin: string): void => {
    setPinErrors((all) => withoutEntry(all, field) ?? {});
    if (pin === "") return;
    void bridge()
      .checkModelPin?.(pin)
      .then(({ ok, reason }) => {
        if (!ok) setPinErrors((all) => ({ ...all, [field]: reason || "This model cannot be pinned." }));
      })
      // Unchecked, the choice stands.
      .catch(() => undefined);
  }, []);

  return {
    copies,
    problem,
    load,
    pinErrors,
    unsaved: copies ? unsavedPages(copies.before, copies.now) : new Set<SettingsPage>(),
    change,
    changeAdapter,
    checkPin,
    async save(): Promise<void> {
      if (!copies) return;
      await changeAIConfig((stored) => withEdits(stored, copies.before, copies.now));
    },
  };
}
