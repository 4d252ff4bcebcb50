/*
 * Draws a native select of models, grouped by provider, and reports a choice as a pin together
 * with its provider and model id. The groups are worked out anew from the configuration on each
 * render, and the present choice comes from the props, as the picker keeps no state of its own.
 */
import type { Ref } from "react";
import type { AIConfig } from "../../../bridge/assistant";
import { joinModelPin } from "../../../bridge/rules/models/pins";
import { Button, classNames } from "../controls";
import { groupModelOptions } from "./modelGroups";

export interface ModelPick {
  /** Provider and model as one text. */
  pin: string;
  provider: string;
  /**
   * The id as the option carries it, without the provider.
   */
  modelName: string;
}

/** Chooses among the models that the user pinned in the settings, or leads there when there are none. */
export function ModelPicker({
  aiConfig,
  provider,
  modelName,
  onChange,
  onOpenSettings,
  title,
  className,
  selectRef,
}: {
  aiConfig: AIConfig;
  provider?: string;
  modelName?: string;
  onChange(pick: ModelPick): void;
  onOpenSettings(): void;
  title: string;
  className?: string;
  /**
   * Not set while the button is shown in place of the select.
   */
  selectRef?: Ref<HTMLSelectElement>;
}) {
  const groups = groupModelOptions(aiConfig, { provider, modelName });
  const options = groups.flatMap((group) => group.options);
  const value = joinModelPin(provider, modelName);
  // A model that is in use but not offered still gets the select, where an extra option names it.
  // Without that option the browser would show another model as the chosen one.
  if (options.length === 0 && !modelName) {
    return (
      <Button
        small
        look="quiet"
        data-tip="No models pinned — add one in Settings"
        onClick={onOpenSettings}
        className="max-w-full text-emerald-800"
      >
        <span className="truncate">Choose a model</span>
      </Button>
    );
  }
  return (
    <select
      ref={selectRef}
      aria-label="Model"
      data-tip={title}
      value={value}
      onChange={(event) => {
        // The extra option is not in `options`, so it cannot lead to a call of onChange.
        const pick = options.find((option) => option.value === event.target.value);
        if (pick) onChange({ pin: pick.value, provider: pick.provider, modelName: pick.id });
      }}
      className={classNames(
        "h-7 max-w-full min-w-0 truncate rounded-md bg-transparent pr-1 pl-1.5 text-secondary text-soft hover:bg-ink/6 hover:text-ink",
        className,
      )}
    >
      {!options.some((option) => option.value === value) && (
        <option value={value}>{modelName || "Choose a model"}</option>
      )}
      {groups.map((group) => (
        <optgroup key={group.provider} label={group.label}>
          {group.options.map((option) => (
            <option key={option.value} value={option.value}>
              {option.label}
            </option>
          ))}
        </optgroup>
      ))}
    </select>
  );
}
