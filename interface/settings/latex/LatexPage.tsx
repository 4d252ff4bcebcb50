/*
 * Lets the user choose a model for each step that turns notebook pages into LaTeX, or leave the
 * choice to the automatic routing. It reads the shared draft and writes choices back into it, so a
 * model chosen on the providers page can be picked here before anything is saved. Each choice is
 * also sent to the host for a check, whose refusal returns through the draft and appears at the
 * field. When the draft offers no models, instructions take the place of the fields.
 */
import { CircleAlert } from "lucide-react";
import type { ReactNode } from "react";
import { joinModelPin } from "../../../bridge/rules/models/pins";
import { providerInfo } from "../../../bridge/rules/models/providers";
import { resolveTaskModel } from "../../../bridge/rules/models/routing";
import type { AIConfig } from "../../../bridge/assistant";
import { classNames, SelectField } from "../../shared/controls";
import { SettingsField, SettingsSection } from "../blocks";
import { withoutEntry } from "../draft/edits";
import { useDraft } from "../draft/useDraft";
import { pinnedModelGroups } from "../providers/providerRows";

/**
 * The ids are the keys under `taskModels`, and `as const` keeps them as literal types so that they
 * can index it. The unsaved mark for this page compares the same two keys by name in the draft's
 * edits, so a further task has to be added there as well.
 */
const pipelineTasks = [
  {
    id: "handwriting",
    label: "Reads your handwriting",
    hint: "Turns notebook ink into LaTeX. Must accept image input — Gemini, GPT and Claude models all do.",
  },
  {
    id: "editor",
    label: "Edits your LaTeX",
    hint: "Generate, Rewrite, Explain and Fix in the LaTeX and code panes.",
  },
] as const;

type PipelineTask = (typeof pipelineTasks)[number];

/** Which models turn a handwritten notebook into LaTeX. */
export function LatexPage() {
  const { config } = useDraft();
  // Worked out from the draft with local-only mode applied, so turning that mode on can empty the
  // list and swap the fields for the instructions.
  const hasModels = pinnedModelGroups(config.adapters ?? {}, config.localOnly).length > 0;
  return (
    <div className="flex flex-col gap-7">
      <SettingsSection title="Where your pages go">
        <div className="flex flex-col gap-2 text-pretty text-soft">
          <p>Nothing is sent to Quillmar. Your notebooks, LaTeX and papers stay in your project folder.</p>
          <p>
            When a step runs on a <b>cloud model</b>, the page images and text it needs go straight from this
            computer to that provider (Google, OpenAI, Anthropic, …) with your own key, under that provider’s
            terms. Choose a <b>local model</b> and nothing leaves this computer.
          </p>
          <p className="text-secondary text-faint">
            {config.localOnly ? (
              <>
                Local-only mode is <b>on</b>: every cloud provider is refused.
              </>
            ) : (
              <>
                To refuse every cloud provider at once, turn on <PageLink>local-only mode</PageLink>.
              </>
            )}
          </p>
        </div>
      </SettingsSection>
      {hasModels ? (
        <section aria-label="Models" className="flex flex-col gap-5">
          {pipelineTasks.map((task) => (
            <TaskModel key={task.id} task={task} />
          ))}
          <p className="text-secondary text-faint">
            The list is the models you chose under <PageLink>Providers</PageLink>
            {config.localOnly && " — local ones only, while local-only mode is on"}.
          </p>
        </section>
      ) : (
        <NoModels />
      )}
    </div>
  );
}

/**
 * Whatever its text says, it leads to the providers page. It switches the page inside the open
 * dialog, so the draft and its unsaved edits are kept.
 */
function PageLink({ children }: { children: ReactNode }) {
  const { showPage } = useDraft();
  return (
    <button
      type="button"
      onClick={() => showPage("providers")}
      className="rounded-sm font-medium text-emerald-800 underline underline-offset-2 hover:text-emerald-900"
    >
      {children}
    </button>
  );
}

function NoModels() {
  return (
    <section
      aria-label="No model to choose from yet"
      className="flex gap-3 rounded-lg border border-amber-300 bg-amber-50 p-4"
    >
      <CircleAlert size={16} aria-hidden className="mt-0.5 shrink-0 text-amber-800" />
      <div>
        <h4 className="font-semibold">No model to choose from yet</h4>
        <ol className="mt-2 flex list-decimal flex-col gap-1 pl-4">
          <li>
            Open <PageLink>Providers</PageLink> and paste a key for Google, OpenAI or Anthropic — or start a
            local server.
          </li>
          <li>Choose models there with the ⚡ button.</li>
          <li>Come back here and pick one for each step.</li>
        </ol>
      </div>
    </section>
  );
}

function TaskModel({ task: { id, label, hint } }: { task: PipelineTask }) {
  const { config, change, checkPin, pinErrors } = useDraft();
  // Keys the refusals in `pinErrors`, so that those of the two steps stay apart, as in
  // "task:handwriting" and "task:editor".
  const field = `task:${id}`;
  const current = config.taskModels?.[id] ?? "";
  // Needed even when a model is chosen, because the first option always names what the automatic
  // choice would be.
  const automatic = automaticModel(config, id);
  // An empty choice is fine as long as the routing finds a model; the warning is for the case
  // where neither exists.
  const isUnresolved = current === "" && automatic === null;

  function choose(pin: string): void {
    // An empty pin removes the entry instead of storing "". If it was the last one, `withoutEntry`
    // gives undefined: with `{ editor: "xai/g" }`, choosing Automatic for the editor leaves no
    // `taskModels` at all, and saving then deletes the stored field.
    change((draft) => ({
      ...draft,
      taskModels: pin === "" ? withoutEntry(draft.taskModels, id) : { ...draft.taskModels, [id]: pin },
    }));
    // Called for an empty pin too, since the check first clears the field's old refusal and only
    // then stops. Without that, going back to Automatic would leave the error standing and Save
    // disabled.
    checkPin(field, pin);
  }

  return (
    <SettingsField label={label} hint={hint}>
      <SelectField
        label={label}
        hideLabel
        value={current}
        error={pinErrors[field]}
        hint={isUnresolved && "Nothing runs this step yet — choose a model above."}
        onChange={(event) => choose(event.target.value)}
        className={classNames(isUnresolved && "border-amber-500!")}
      >
        <option value="">Automatic — {automatic ?? "none yet — pick a model"}</option>
        {pinnedModelGroups(config.adapters ?? {}, config.localOnly).map(({ provider, name, models }) => (
          <optgroup key={provider} label={name}>
            {models.map((model) => (
              <option key={model} value={joinModelPin(provider, model)}>
                {model}
              </option>
            ))}
          </optgroup>
        ))}
      </SelectField>
    </SettingsField>
  );
}

/** The model that would do a job of which the user has chosen none. */
function automaticModel(config: AIConfig, task: PipelineTask["id"]): string | null {
  // The task's own choice is taken out before resolving; otherwise the answer would be that choice
  // and not the automatic one. Choices for other tasks stay in.
  const { provider, modelName } = resolveTaskModel(
    { ...config, taskModels: withoutEntry(config.taskModels, task) },
    task,
  );
  // A null model is passed on as null, which the caller shows as "none yet". A provider without a
  // known name appears by its id, so model "g" of "xai" would read "g (xai)".
  return modelName && `${modelName} (${providerInfo(provider, config)?.name ?? provider})`;
}
