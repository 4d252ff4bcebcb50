/*
 * Edits the settings that belong to the Ollama adapter alone: its address, context size,
 * pre-launch command and thinking mode. Each control reads its value from the draft and writes
 * straight back on change, spreading the old adapter so that the key, pins and other fields
 * survive.
 */
import { Switch, TextField } from "../../shared/controls";
import { useDraft } from "../draft/useDraft";

/** What only Ollama lets the user set. */
export function OllamaFields() {
  const { config, changeAdapter } = useDraft();
  // The address is kept in two fields, and each edit writes both so that they agree. `??` lets an
  // emptied `ollamaUrl` stay empty instead of falling back to `baseUrl`. A context size that does
  // not parse, or is 0, is stored as undefined, so clearing the field shows the placeholder again,
  // while "8192" is stored as the number 8192.
  const { ollamaUrl, baseUrl, numCtx, preLaunchCommand, enableThinking } = config.adapters?.ollama ?? {};
  return (
    <>
      <TextField
        label="Host URL"
        placeholder="http://localhost:11434"
        value={ollamaUrl ?? baseUrl ?? ""}
        onChange={({ target: { value } }) =>
          changeAdapter("ollama", (adapter) => ({ ...adapter, ollamaUrl: value, baseUrl: value }))
        }
      />
      <TextField
        label="Context size (tokens)"
        type="number"
        min={2048}
        step={1024}
        placeholder="32768"
        hint="How much context Ollama allocates per request. Larger fits more of a chat or a focused paper and uses more memory."
        value={numCtx ?? ""}
        onChange={({ target: { value } }) =>
          changeAdapter("ollama", (adapter) => ({
            ...adapter,
            numCtx: Number.parseInt(value, 10) || undefined,
          }))
        }
      />
      <TextField
        label="Pre-launch Command"
        placeholder="e.g. ollama stop gemma4:e4b"
        hint="Run a shell command before every AI request to free system resources."
        value={preLaunchCommand ?? ""}
        onChange={({ target: { value } }) =>
          changeAdapter("ollama", (adapter) => ({ ...adapter, preLaunchCommand: value }))
        }
      />
      <Switch
        label="Thinking Mode"
        hint="Enable chain-of-thought reasoning (slower but more accurate)."
        checked={enableThinking === true}
        onChange={(isOn) => changeAdapter("ollama", (adapter) => ({ ...adapter, enableThinking: isOn }))}
      />
    </>
  );
}
