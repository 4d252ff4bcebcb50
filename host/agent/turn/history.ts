import type { AssistantModelMessage, JSONValue, ModelMessage, ToolModelMessage } from "ai";
import { createHash } from "node:crypto";

/**
 * What a turn's answer consisted of, in the form that the conversation keeps: the page reads from it which
 * files were used, and sends it back unchanged.
 */
export interface HistoryEntry {
  role: "model" | "tool";
  parts: HistoryPart[];
}

type ProviderOptions = AssistantModelMessage["providerOptions"];

interface HistoryPart {
  text?: string;
  /** Kept where the provider signed it: some refuse calls that come back without the thoughts before them. */
  thought?: string;
  functionCall?: { id: string; name: string; args: unknown };
  functionResponse?: {
    id: string;
    name: string;
    response: { content: { text: string; files_touched?: string[] } };
  };
  /** What the provider wants back with the part, such as a signature. */
  providerOptions?: ProviderOptions;
}

/** Later turns need the gist of a long result; the tool can be asked again. */
const LONGEST_RESULT = 8000;

/** `touched` names the files that calls have changed, by the id of the call. */
export function toHistory(
  messages: readonly (AssistantModelMessage | ToolModelMessage)[],
  touched: ReadonlyMap<string, string[]>,
): HistoryEntry[] {
  return messages
    .map(({ role, content }): HistoryEntry => ({
      role: role === "assistant" ? "model" : "tool",
      parts:
        typeof content === "string" ? [{ text: content }] : content.flatMap((part) => toPart(part, touched)),
    }))
    .filter((entry) => entry.parts.length > 0);
}

type ContentPart = Exclude<AssistantModelMessage["content"] | ToolModelMessage["content"], string>[number];

function toPart(part: ContentPart, touched: ReadonlyMap<string, string[]>): HistoryPart[] {
  const options = "providerOptions" in part && part.providerOptions;
  const more = options ? { providerOptions: options } : {};
  switch (part.type) {
    case "text":
      return [{ text: part.text, ...more }];
    case "reasoning":
      return options ? [{ thought: part.text, ...more }] : [];
    case "tool-call": {
      const { toolCallId: id, toolName: name, input: args } = part;
      return [{ functionCall: { id, name, args }, ...more }];
    }
    case "tool-result": {
      const { toolCallId: id, toolName: name, output } = part;
      const value = "value" in output ? output.value : (output.reason ?? "");
      const whole = typeof value === "string" ? value : JSON.stringify(value);
      const text = whole.length > LONGEST_RESULT ? `${whole.slice(0, LONGEST_RESULT)}\n[… shortened]` : whole;
      const files = touched.get(id);
      const response = { content: { text, ...(files?.length && { files_touched: files }) } };
      return [{ functionResponse: { id, name, response } }];
    }
    default:
      return [];
  }
}

/** Null when a stored history is not one that a provider would accept: its text then has to do. */
export function fromHistory(stored: readonly unknown[] | undefined): ModelMessage[] | null {
  const entries = (stored ?? []) as Partial<HistoryEntry>[];
  if (entries.length === 0 || entries.some((entry) => !Array.isArray(entry?.parts))) return null;
  const all = entries.flatMap((entry) => entry.parts ?? []);
  const called = all.flatMap((part) => part.functionCall?.id ?? []);
  const answered = new Set(all.flatMap((part) => part.functionResponse?.id ?? []));
  if (called.length !== answered.size || called.some((id) => !answered.has(id))) return null;

  return entries.map(({ role, parts = [] }): ModelMessage =>
    role === "tool"
      ? { role: "tool", content: parts.flatMap(toResult) }
      : { role: "assistant", content: parts.flatMap(toContent) },
  );
}

function toResult({
  functionResponse,
}: HistoryPart): Extract<ToolModelMessage["content"][number], { type: "tool-result" }>[] {
  if (!functionResponse) return [];
  const { id, name: toolName, response } = functionResponse;
  const output = { type: "text" as const, value: response.content.text };
  return [{ type: "tool-result", toolCallId: shortId(id), toolName, output }];
}

function toContent({
  text,
  thought,
  functionCall,
  providerOptions,
}: HistoryPart): Exclude<AssistantModelMessage["content"], string> {
  if (functionCall) {
    const { id, name: toolName, args } = functionCall;
    return [
      { type: "tool-call", toolCallId: shortId(id), toolName, input: args as JSONValue, providerOptions },
    ];
  }
  if (thought !== undefined) return [{ type: "reasoning", text: thought, providerOptions }];
  return text ? [{ type: "text", text, providerOptions }] : [];
}

/** The model may be another one by now, and some services take only ids of nine letters and digits. */
function shortId(id: string): string {
  return /^[A-Za-z0-9]{9}$/.test(id) ? id : createHash("sha256").update(id).digest("hex").slice(0, 9);
}
