/*
 * Shows the models known for one provider and lets the user pin, unpin, search, discover and add
 * them. The list comes from `cachedModels` and the chips below it from `pinnedModels`, both read
 * from the settings draft on each render. Pinning and adding go back into the draft through
 * `togglePinnedModel` and `addModelTag`, while fetching is left to `useDiscovery`. One text field
 * serves as both search box and entry for a new tag.
 */
import { RefreshCw, X, Zap } from "lucide-react";
import { useState } from "react";
import { Button, classNames, IconButton, TextField } from "../../shared/controls";
import { useDraft } from "../draft/useDraft";
import { addModelTag, togglePinnedModel } from "./adapterEdits";
import type { ProviderEntry } from "./providerRows";
import { useDiscovery } from "./useDiscovery";

/** The models of one provider, of which the user pins those that menus are to offer. */
export function ModelList({ entry, isBlocked }: { entry: ProviderEntry; isBlocked: boolean }) {
  // `isBlocked` disables discovery alone; pins and tags can still be edited while local-only mode
  // shuts the provider out.
  const { id } = entry;
  const { config, changeAdapter } = useDraft();
  const { isRunning, problem, discover } = useDiscovery(entry);
  const [tag, setTag] = useState("");
  // A provider that was never configured has no adapter, so both lists start out empty.
  const { cachedModels = [], pinnedModels = [] } = config.adapters?.[id] ?? {};
  // What is typed to be added also finds its place in a long list.
  const wanted = tag.trim().toLowerCase();
  // Id and name are searched together and without regard to case: "VL" finds a model with the id
  // "qwen3-vl:8b" whatever its name is. With an empty field `wanted` is "", which every string
  // includes, so the whole list shows.
  const shown = cachedModels.filter((model) => `${model.id} ${model.name}`.toLowerCase().includes(wanted));
  // Used by the list and by the chips. A chip stands for a model that is already pinned, so from
  // there it removes the pin.
  const toggle = (model: string): void => changeAdapter(id, (adapter) => togglePinnedModel(adapter, model));

  function addTag(): void {
    // Trimmed but not lowercased, unlike `wanted`: the tag becomes the model id exactly as it was
    // typed.
    const model = tag.trim();
    // The button is disabled for a blank tag, but the Enter key calls this function directly and
    // needs the check here.
    if (model === "") return;
    changeAdapter(id, (adapter) => addModelTag(adapter, model));
    // Emptying the field also lifts the filter, so the full list returns with the new tag in it.
    setTag("");
  }

  return (
    <section aria-label="Discovered Models" className="flex flex-col gap-2">
      <div className="flex items-center justify-between gap-3">
        <h5 className="text-secondary font-medium text-soft">Discovered Models</h5>
        <Button small icon={RefreshCw} busy={isRunning} disabled={isBlocked} onClick={() => void discover()}>
          Discover Models
        </Button>
      </div>
      {problem && (
        <p role="alert" className="text-secondary text-red-700">
          {problem}
        </p>
      )}
      <ul className="flex max-h-[180px] flex-col overflow-y-auto rounded-md border border-hairline bg-page">
        {shown.length === 0 && (
          <li className="px-3 py-4 text-center text-secondary text-faint">
            {cachedModels.length === 0 ? "No models discovered yet" : "No model of this name is listed"}
          </li>
        )}
        {shown.map((model) => {
          // Pins hold ids, not names. The chips are drawn from those ids alone, so a pin whose
          // model has dropped out of `cachedModels` can still be seen and removed.
          const isPinned = pinnedModels.includes(model.id);
          return (
            <li key={model.id} className="flex items-center gap-2 py-1 pr-1.5 pl-3 hover:bg-paper">
              <div className="min-w-0 flex-1">
                <p className="truncate">{model.name}</p>
                {model.name !== model.id && (
                  <p className="truncate font-mono text-[11px] text-faint">{model.id}</p>
                )}
              </div>
              <IconButton
                icon={isPinned ? PinnedBolt : Zap}
                label={isPinned ? "Unpin from Chat" : "Pin to Chat"}
                pressed={isPinned}
                onClick={() => toggle(model.id)}
              />
            </li>
          );
        })}
      </ul>
      <div className="flex gap-2">
        <div className="flex-1">
          <TextField
            label="Model name"
            hideLabel
            placeholder={
              id === "ollama" ? "Add custom model tag (e.g. glm-5.2:cloud)" : "Add custom model ID..."
            }
            value={tag}
            onChange={(event) => setTag(event.target.value)}
            onKeyDown={(event) => {
              // The field stands in a section and not in a form, so Enter would do nothing by
              // itself.
              if (event.key === "Enter") addTag();
            }}
          />
        </div>
        <Button disabled={tag.trim() === ""} onClick={addTag}>
          + Add Tag
        </Button>
      </div>
      {pinnedModels.length > 0 && (
        <ul aria-label="Pinned models" className="flex flex-wrap gap-1.5">
          {pinnedModels.map((model) => (
            <li
              key={model}
              className="flex max-w-full items-center gap-0.5 rounded-full bg-emerald-50 pl-2.5 text-secondary text-emerald-900"
            >
              <span className="truncate">{model}</span>
              <IconButton small icon={X} label="Unpin from Chat" onClick={() => toggle(model)} />
            </li>
          ))}
        </ul>
      )}
      <p className="flex items-center gap-2 text-secondary text-faint">
        <span
          aria-hidden
          className={classNames(
            "size-2 rounded-full",
            cachedModels.length > 0 ? "bg-emerald-600" : "bg-edge",
          )}
        />
        {cachedModels.length > 0 ? `${cachedModels.length} Models Active` : "Idle"}
      </p>
    </section>
  );
}

/**
 * Stands outside `ModelList` because a component defined during a render is a new type each time,
 * and React would then remount the icon on every keystroke in the tag field.
 */
function PinnedBolt(props: { size?: number; strokeWidth?: number }) {
  return <Zap {...props} fill="currentColor" />;
}
