import type { CompletionSource } from "@codemirror/autocomplete";
import { serverCompletionSource } from "@codemirror/lsp-client";

/**
 * Python's server calls every list incomplete and would be asked again with each letter. What it offers right
 * behind a dot is everything, and only grows shorter while the user types.
 */
export const pythonCompletions: CompletionSource = async (context) => {
  const result = await serverCompletionSource(context);
  const { state, pos } = context;
  const isComplete = result?.from === pos && state.sliceDoc(pos - 1, pos) === ".";
  return isComplete ? { ...result, validFor: /^\w*$/ } : result;
};
