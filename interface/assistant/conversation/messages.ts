import type { DerivationGraph, EquationProvenance, TurnAttachment } from "../../../bridge/assistant";
import type { PaperResult } from "../../../bridge/papers";
import type { PythonRunResult } from "../../../bridge/python";

export type StepStatus = "pending" | "active" | "success" | "error";

export interface Plan {
  goal: string;
  steps: { id: string; title: string; description: string; status: StepStatus }[];
  currentStep: number;
}

export interface ReportBlock {
  title: string;
  content: string;
  status: "pending" | "generating" | "success" | "error";
  path?: string;
}

export interface CodeBlock {
  code: string;
  language: "python";
  status: "pending" | "running" | "success" | "error" | "rejected";
  result?: PythonRunResult;
  /** How many automatic fixes led to this script. */
  fixAttempt?: number;
}

/** One entry of a conversation. */
export interface ChatMessage {
  id: string;
  /** "system" messages are the panel's own notes. */
  role: "user" | "assistant" | "system";
  /** What is shown: for an answer without the model's thinking. */
  content: string;
  /** An answer as the model wrote it. */
  rawContent?: string;
  images?: string[];
  attachments?: TurnAttachment[];
  /** The provider's own history of the turn, sent back unchanged. */
  sdkHistory?: unknown[];
  papers?: PaperResult[];
  plan?: Plan;
  reportBlock?: ReportBlock;
  codeBlock?: CodeBlock;
  equationProvenance?: Record<string, EquationProvenance>;
  derivationGraph?: DerivationGraph;
  /** The settings do not allow the turn. */
  refusal?: { reason: string; text: string };
}

/** The content of an answer that has not begun. It is never stored. */
export const WAITING = "...";

const CLEARED = "🧹 Context cleared";
export const CONTEXT_CLEARED_NOTE = `${CLEARED}. The AI will starting fresh from this point.`;

export function nextMessageId(): string {
  return `msg_${Date.now()}_${Math.random().toString(36).slice(6)}`;
}

export function systemNote(content: string): ChatMessage {
  return { id: nextMessageId(), role: "system", content };
}

export function withoutWaiting(messages: readonly ChatMessage[]): ChatMessage[] {
  return messages.filter((message) => message.content !== WAITING);
}

/** Counts the user messages up to and including this one. It names equations and points to rewind to. */
export function userTurn(messages: readonly ChatMessage[], index: number): number {
  let turn = 0;
  for (let at = 0; at <= index; at++) if (messages[at]?.role === "user") turn += 1;
  return turn;
}

/** What the model still knows: everything after the last time the context was cleared. */
export function sinceCleared(messages: readonly ChatMessage[]): readonly ChatMessage[] {
  const cleared = messages.findLastIndex(
    (message) => message.role === "system" && message.content.includes(CLEARED),
  );
  return messages.slice(cleared + 1);
}
