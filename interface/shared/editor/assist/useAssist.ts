import { useState } from "react";
import { isPrivatePath, privateNotice } from "../../../../bridge/rules/paths";
import { bridge, messageOf } from "../../bridge/bridge";

export type AssistTask = "generate" | "edit" | "explain";

/** The text that a model is to work on, and where it comes from. */
export interface AssistSubject {
  language: string;
  fileName: string;
  filePath?: string;
  projectDir?: string;
  pane: "latex" | "code";
  /** The whole text; only asked for when something is sent. */
  readCode(): string;
  /** Empty when nothing is selected. */
  selection: string;
  /** Takes over rewriting the selection, such as to show it as a proposal first. */
  onRequestEdit?(instruction: string): Promise<{ error?: string }>;
}

export interface AssistResult {
  text: string;
  task: AssistTask;
  model?: string;
  /** Selecting something else hides the result. */
  forSelection: string;
}

const FAILED = "AI assist failed.";

/** Asks the model for help with a text and keeps its last answer. */
export function useAssist(subject: AssistSubject, onClose: () => void) {
  const [instruction, setInstruction] = useState("");
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState("");
  const [result, setResult] = useState<AssistResult | null>(null);

  function finish(): void {
    setResult(null);
    setInstruction("");
    onClose();
  }

  async function ask(task: AssistTask): Promise<void> {
    const { readCode, onRequestEdit, language, fileName, filePath, pane, selection } = subject;
    const wish = instruction.trim();
    if (task === "edit" && onRequestEdit) {
      const answer = await onRequestEdit(wish);
      return answer.error ? setError(answer.error) : finish();
    }
    const assist = bridge().aiEditorAssist;
    if (!assist) return setError("This build of the app has no AI assist binding. Reload the window.");
    const about = { language, fileName, filePath, pane, selection };
    const answer = await assist({ ...about, task, instruction: wish, code: readCode() });
    if (!answer.success || !answer.text) return setError(answer.error || "The model returned nothing.");
    setResult({ text: answer.text, task, model: answer.modelName, forSelection: selection });
  }

  async function run(task: AssistTask): Promise<void> {
    if (isBusy || (task !== "explain" && instruction.trim() === "")) return;
    if (isPrivatePath(subject.filePath, subject.projectDir)) return setError(privateNotice(subject.filePath));
    setIsBusy(true);
    setError("");
    setResult(null);
    try {
      await ask(task);
    } catch (failure) {
      setError(messageOf(failure) || FAILED);
    } finally {
      setIsBusy(false);
    }
  }

  return {
    instruction,
    setInstruction,
    isBusy,
    error,
    result: result?.forSelection === subject.selection ? result : null,
    run,
    discard: () => setResult(null),
    finish,
  };
}
