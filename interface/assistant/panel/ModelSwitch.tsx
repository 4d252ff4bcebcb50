/*
 * Shows the model picker for the shared AI configuration and saves a choice there, so it applies
 * beyond this one chat. The panel passes a ref to reach the select.
 */
import { useEffect, type Ref } from "react";
import { messageOf } from "../../shared/bridge/bridge";
import {
  changeAIConfig,
  ModelPicker,
  refreshModelLists,
  useAIConfig,
  useChatModel,
  withChatModel,
} from "../../shared/models";
import { notice } from "../../shared/notices";

/** Chooses the model of all conversations. */
export function ModelSwitch({
  ref,
  onOpenSettings,
}: {
  ref: Ref<HTMLSelectElement>;
  onOpenSettings(): void;
}) {
  const config = useAIConfig();
  const model = useChatModel();
  const adapters = config?.adapters;
  // Refreshes the model lists once adapters are known, and again when they are replaced.
  useEffect(() => {
    if (adapters) refreshModelLists();
  }, [adapters]);
  // Until the configuration is loaded the ref stays empty, which the panel must allow for.
  if (!config) return null;
  return (
    <ModelPicker
      selectRef={ref}
      aiConfig={config}
      provider={model?.provider}
      modelName={model?.modelName}
      title="The model this chat runs on. The list is what you pinned in Settings → Providers."
      onChange={({ provider, modelName }) => {
        // The change is applied to the stored configuration, not to the copy that was drawn.
        changeAIConfig((stored) => withChatModel(stored, provider, modelName)).catch((error: unknown) =>
          notice(`The model could not be changed. ${messageOf(error)}`),
        );
      }}
      onOpenSettings={onOpenSettings}
    />
  );
}
