/*
 * Checks the body of a model request against the conversation rules of its dialect and gives the
 * first broken one as an error text. `refusalOf` parses the body and passes its turns to the
 * matching entry of `RULES`. Nothing is kept between requests, so a call and its answer have to be
 * in the same body.
 */
import type { ProviderApi } from "../../bridge/assistant";

type Message = Record<string, unknown> & { role: string };
type Part = Record<string, unknown>;

/**
 * Why the real service would refuse a conversation; null when it would take it. A scripted model that takes
 * everything hides mistakes that the user would meet with every later question.
 */
export function refusalOf(dialect: ProviderApi, body: string): string | null {
  const request = JSON.parse(body) as { messages?: Message[]; contents?: Message[] };
  // Google's dialect has its turns in `contents`, the others in `messages`. With neither, the list
  // is empty: the Google and Anthropic rules refuse that, the other two take it.
  return RULES[dialect](request.messages ?? request.contents ?? []);
}

const RULES: Record<ProviderApi, (messages: Message[]) => string | null> = {
  "google-genai": (contents) => {
    for (const [index, { role, parts }] of (contents as (Message & { parts: Part[] })[]).entries()) {
      if (parts.length === 0) return "contents.parts must not be empty.";
      if (parts.some(({ text }) => text === "")) return "It must have a text parameter.";
      const calls = parts.filter((part) => part.functionCall).length;
      if (calls === 0) continue;
      // A call in the very first turn has no turn before it and passes here, but the check after
      // the loop refuses it, as that turn's role is "model".
      if (role !== "model" || contents[index - 1]?.role === "model") {
        return "A function call turn must come immediately after a user turn or a function response turn.";
      }
      const answers = (contents[index + 1]?.parts as Part[] | undefined)?.filter(
        (part) => part.functionResponse,
      );
      // Only the counts are compared: two calls followed by one response give 1 against 2. With no
      // next turn `answers` is undefined, so a conversation cannot end with a call.
      if (answers?.length !== calls) return "The number of function responses must equal that of the calls.";
    }
    return contents[0]?.role === "user" ? null : "contents must begin with a user turn.";
  },
  "anthropic-messages": (messages) => {
    let asked: unknown[] = [];
    for (const { content } of messages) {
      const parts = typeof content === "string" ? [{ type: "text", text: content }] : (content as Part[]);
      if (parts.length === 0) return "all messages must have non-empty content";
      if (parts.some(({ type, text }) => type === "text" && String(text).trim() === "")) {
        return "text content blocks must contain non-whitespace text";
      }
      const results = parts.flatMap((part) => (part.type === "tool_result" ? [part.tool_use_id] : []));
      // This runs for messages without results too. After calls `a` and `b` the next message must
      // answer both, in whichever order; after no calls, a result that nobody asked for is
      // refused.
      if (!isSame(asked, results)) return "`tool_use` ids were found without `tool_result` blocks after them";
      const uses = parts.filter(({ type }) => type === "tool_use");
      if (uses.some(({ input }) => !isRecord(input))) return "tool_use.input: Input should be an object";
      asked = uses.map(({ id }) => id);
      if (asked.some((id) => !/^[\w-]+$/.test(String(id)))) return "tool_use.id: String should match pattern";
    }
    const last = messages.at(-1);
    // The loop looks at `asked` only in the following message, so a call left open in a closing
    // assistant message is caught here.
    return messages[0]?.role === "user" && last?.role === "user"
      ? null
      : "first message must use the user role";
  },
  "openai-completions": (messages) => {
    let asked: unknown[] = [];
    for (const { role, content, tool_calls: calls, tool_call_id: answered } of messages) {
      if (role === "tool") {
        if (!asked.includes(answered)) return "'tool' must be a response to a message with 'tool_calls'.";
        // Each answer takes its id off the list, so a second answer to the same call is refused.
        asked = asked.filter((id) => id !== answered);
        continue;
      }
      if (asked.length > 0)
        return "'tool_calls' must be followed by tool messages responding to each of them.";
      if (content === null && !calls) return "Invalid value for 'content': expected a string, got null.";
      const all = (calls ?? []) as { id: string; function: { arguments: unknown } }[];
      if (all.some((call) => typeof call.function.arguments !== "string"))
        return "arguments: expected a string";
      asked = all.map(({ id }) => id);
    }
    return null;
  },
  ollama: (messages) => {
    const calls = messages.flatMap((message) => (message.tool_calls ?? []) as { function: Part }[]);
    // Ollama takes arguments as an object, where the OpenAI dialect insists on text.
    if (calls.some((call) => !isRecord(call.function.arguments))) return "arguments: cannot unmarshal string";
    return messages.every(({ content }) => typeof content === "string") ? null : "content: cannot unmarshal";
  },
};

function isRecord(value: unknown): boolean {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/**
 * The order does not matter. Equal lengths and a one-way look are enough as long as the ids in
 * `one` differ from each other.
 */
function isSame(one: unknown[], other: unknown[]): boolean {
  return one.length === other.length && one.every((entry) => other.includes(entry));
}
