/*
 * Draws a card that sends the user to the settings as long as the AI configuration has no usable
 * model. It holds no state of its own: the card goes away once useAIConfig delivers a
 * configuration that hasUsableModelConfig accepts.
 */
import { ArrowRight } from "lucide-react";
import { hasUsableModelConfig } from "../../../bridge/rules/models/providers";
import { Button } from "../../shared/controls";
import { useAIConfig } from "../../shared/models";

/** Leads to the settings while no model can answer. */
export function GetStartedCard({ onOpenSettings }: { onOpenSettings(): void }) {
  const config = useAIConfig();
  // A configuration that is not there yet also draws nothing. Without that first check, the card
  // could appear briefly for somebody who has already set up a model.
  if (!config || hasUsableModelConfig(config)) return null;
  return (
    <section
      aria-labelledby="get-started"
      className="flex flex-col gap-3 rounded-xl border border-edge bg-page p-5"
    >
      <div>
        <h2 id="get-started" className="text-[15px] font-semibold">
          Before the assistant will answer
        </h2>
        <p className="text-soft">Everything else — papers, notebooks, LaTeX, the editors — already works.</p>
      </div>
      <div className="flex items-center justify-between gap-6 border-t border-hairline pt-3">
        <div>
          <h3 className="font-medium">Choose a model</h3>
          <p className="text-pretty text-soft">
            Run one on this computer (Ollama, LM Studio, llama.cpp — nothing leaves your machine), or add your
            own key for Claude, GPT, Gemini or another provider. No account needed.
          </p>
        </div>
        <Button look="solid" onClick={onOpenSettings}>
          Open Settings <ArrowRight size={16} strokeWidth={1.75} aria-hidden />
        </Button>
      </div>
    </section>
  );
}
