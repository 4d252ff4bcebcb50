/*
 * Lets the ai library talk to Ollama's chat endpoint as to its other models. doStream is the one
 * way to the server: the prompt is translated into Ollama's messages, and the answer runs through
 * a decoder, a line splitter and a translator into stream parts. doGenerate reads that same stream
 * to its end and gathers the result. The splitter and the translator keep state in their closures,
 * so a new pair is made for every answer.
 */
import { randomUUID } from "node:crypto";
import { APICallError, type LanguageModel } from "ai";

import { patientFetch } from "./patientFetch";

/**
 * The other types are derived from this one member of the library's union, so they follow the
 * library's v3 interface.
 */
type Model = Extract<LanguageModel, { specificationVersion: "v3" }>;
type CallOptions = Parameters<Model["doStream"]>[0];
type Message = CallOptions["prompt"][number];
type StreamPart =
  Awaited<ReturnType<Model["doStream"]>>["stream"] extends ReadableStream<infer Part> ? Part : never;
type Finish = Extract<StreamPart, { type: "finish" }>;
type Content = Awaited<ReturnType<Model["doGenerate"]>>["content"][number];

interface OllamaSettings {
  /** The context that the server makes room for, in tokens; its own default forgets long questions. */
  numCtx?: number;
  /**
   * Sent when it is true or false. Undefined leaves the field out, and the server decides.
   */
  think?: boolean;
}

interface OllamaMessage {
  role: "system" | "user" | "assistant" | "tool";
  content: string;
  images?: string[];
  tool_calls?: { function: { name: string; arguments: unknown } }[];
  tool_name?: string;
}

/**
 * One line of the streamed answer. Text, tool calls, an error or the closing counts may be in it,
 * so every field is optional.
 */
interface OllamaPiece {
  error?: string;
  message?: Partial<OllamaMessage> & { thinking?: string };
  done?: boolean;
  done_reason?: string;
  prompt_eval_count?: number;
  eval_count?: number;
}

/**
 * In tokens. It also stands in for a numCtx of 0, because requestBody chooses with ||.
 */
const DEFAULT_CONTEXT = 32_768;

/**
 * A model behind Ollama's own interface. The one that imitates other services cannot set the size of
 * the context.
 */
export function ollamaModel(modelId: string, address: string, settings: OllamaSettings): Model {
  // The chat path lies beside /v1, not under it, so that ending is cut. It must come without a
  // final slash, which languageModel has already removed.
  const url = `${address.replace(/\/v1$/, "")}/api/chat`;

  async function doStream(options: CallOptions): Promise<{ stream: ReadableStream<StreamPart> }> {
    const body = requestBody(modelId, settings, options);
    const response = await patientFetch(url, {
      method: "POST",
      headers: { "content-type": "application/json" },
      body: JSON.stringify(body),
      signal: options.abortSignal,
    }).catch((error: unknown) => {
      // After an abort the original error goes on, so that a caller can still tell a timeout or a
      // cancellation from a server that is not there.
      if (options.abortSignal?.aborted) throw error;
      throw callError(url, "Ollama could not be reached.", undefined, error);
    });
    if (!response.ok || !response.body) {
      // Ollama's own error field is preferred, and a body that is not JSON is passed on as plain
      // text.
      const text = await response.text();
      throw callError(url, errorIn(text) ?? text, response.status);
    }
    return {
      stream: response.body
        .pipeThrough(new TextDecoderStream())
        .pipeThrough(lines())
        .pipeThrough(streamParts(url)),
    };
  }

  return {
    specificationVersion: "v3",
    provider: "ollama",
    modelId,
    supportedUrls: {},
    doStream,
    async doGenerate(options) {
      const { stream } = await doStream(options);
      const content: Content[] = [];
      let text = "";
      let finish: Finish | undefined;
      for await (const part of stream) {
        // Errors within the stream arrive as parts, so they have to be thrown here for the
        // caller's promise to reject.
        if (part.type === "error") throw part.error;
        if (part.type === "text-delta") text += part.delta;
        if (part.type === "tool-call") content.push(part);
        if (part.type === "finish") finish = part;
      }
      // The finish part is made from the piece marked done, so without one the text gathered so
      // far may be cut short and is not returned.
      if (!finish) throw callError(url, "The answer broke off.");
      // The text goes before the tool calls, wherever it stood in the stream.
      if (text !== "") content.unshift({ type: "text", text });
      return { content, finishReason: finish.finishReason, usage: finish.usage, warnings: [] };
    },
  };
}

function callError(url: string, message: string, statusCode?: number, cause?: unknown): APICallError {
  // A 503 may be tried again. A 404 may not, nor a failure without a status, such as a refused
  // connection.
  const isRetryable = statusCode !== undefined && statusCode >= 500;
  return new APICallError({ message, url, requestBodyValues: {}, statusCode, cause, isRetryable });
}

function errorIn(text: string): string | undefined {
  try {
    return (JSON.parse(text) as OllamaPiece).error;
  } catch {
    return undefined;
  }
}

function requestBody(model: string, { numCtx, think }: OllamaSettings, options: CallOptions): object {
  // Tools of another type than "function" are left out. If none remain, the request has no tools
  // field at all.
  const tools = options.tools?.flatMap((tool) =>
    tool.type === "function"
      ? [
          {
            type: "function",
            function: { name: tool.name, description: tool.description, parameters: tool.inputSchema },
          },
        ]
      : [],
  );
  return {
    model,
    stream: true,
    messages: options.prompt.flatMap(ollamaMessages),
    ...(tools?.length && { tools }),
    ...(think !== undefined && { think }),
    options: { num_ctx: numCtx || DEFAULT_CONTEXT, temperature: options.temperature },
  };
}

/**
 * One message of the prompt can become several: Ollama takes one tool result per message, so a
 * message with three results gives three.
 */
function ollamaMessages(message: Message): OllamaMessage[] {
  switch (message.role) {
    case "system":
      return [{ role: "system", content: message.content }];
    case "user": {
      // Pictures travel in a field of their own beside the text. Files of other types are not
      // sent.
      const images = message.content.flatMap((part) =>
        part.type === "file" && part.mediaType.startsWith("image/") ? [base64Of(part.data)] : [],
      );
      return [{ role: "user", content: textOf(message.content), ...(images.length > 0 && { images }) }];
    }
    case "assistant": {
      const calls = message.content.flatMap((part) =>
        part.type === "tool-call" ? [{ function: { name: part.toolName, arguments: part.input } }] : [],
      );
      return [
        {
          role: "assistant",
          content: textOf(message.content),
          ...(calls.length > 0 && { tool_calls: calls }),
        },
      ];
    }
    default:
      return message.content.flatMap((part): OllamaMessage[] => {
        if (part.type !== "tool-result") return [];
        // A result without a value is one that was not allowed, and the model is told the reason
        // instead.
        const value = "value" in part.output ? part.output.value : (part.output.reason ?? "Not allowed.");
        const content = typeof value === "string" ? value : JSON.stringify(value);
        return [{ role: "tool", tool_name: part.toolName, content }];
      });
  }
}

function textOf(parts: readonly { type: string; text?: string }[]): string {
  return parts.map((part) => (part.type === "text" ? part.text : "")).join("");
}

function base64Of(data: string | Uint8Array | URL): string {
  return data instanceof Uint8Array ? Buffer.from(data).toString("base64") : String(data);
}

/**
 * Chunks from the network end anywhere, so the unfinished last line waits in rest. The chunks
 * '{"a":' and '1}\n{"b"' give the line '{"a":1}' and leave '{"b"' for the next chunk.
 */
function lines(): TransformStream<string, string> {
  let rest = "";
  return new TransformStream({
    transform(text, controller) {
      const parts = (rest + text).split("\n");
      rest = parts.pop() ?? "";
      for (const line of parts) if (line.trim() !== "") controller.enqueue(line);
    },
    flush(controller) {
      // The last line may come without a line break and would be lost here otherwise.
      if (rest.trim() !== "") controller.enqueue(rest);
    },
  });
}

function streamParts(url: string): TransformStream<string, StreamPart> {
  const id = "answer";
  let isOpen = false;
  let hasCalls = false;
  return new TransformStream<string, StreamPart>({
    start: (controller) => controller.enqueue({ type: "stream-start", warnings: [] }),
    transform(line, controller) {
      const piece = JSON.parse(line) as OllamaPiece;
      // Ollama can report an error after the answer has begun with a good status. The 400 makes
      // callError mark it as not retryable.
      if (piece.error) return controller.enqueue({ type: "error", error: callError(url, piece.error, 400) });
      const { content, tool_calls: calls } = piece.message ?? {};
      if (content) {
        // The library expects one text-start before the first delta and a text-end to match, so an
        // answer of tool calls alone has neither.
        if (!isOpen) controller.enqueue({ type: "text-start", id });
        isOpen = true;
        controller.enqueue({ type: "text-delta", id, delta: content });
      }
      for (const { function: call } of calls ?? []) {
        hasCalls = true;
        const input = JSON.stringify(call.arguments ?? {});
        // The library needs an id to match a call with its result, and OllamaMessage has none, so
        // one is made up. Results go back under the tool's name.
        controller.enqueue({ type: "tool-call", toolCallId: randomUUID(), toolName: call.name, input });
      }
      // Checked last, because the closing piece may still carry text or calls.
      if (!piece.done) return;
      if (isOpen) controller.enqueue({ type: "text-end", id });
      controller.enqueue(finishOf(piece, hasCalls));
    },
  });
}

function finishOf(piece: OllamaPiece, hasCalls: boolean): Finish {
  const input = piece.prompt_eval_count;
  const output = piece.eval_count;
  const raw = piece.done_reason ?? "stop";
  // Tool calls outweigh the server's reason: "length" with calls is unified as "tool-calls",
  // without them as "length". Other reasons become "stop", and raw keeps the server's word. Counts
  // that the server left out stay undefined, not 0.
  return {
    type: "finish",
    finishReason: { unified: hasCalls ? "tool-calls" : raw === "length" ? "length" : "stop", raw },
    usage: {
      inputTokens: { total: input, noCache: input, cacheRead: undefined, cacheWrite: undefined },
      outputTokens: { total: output, text: output, reasoning: undefined },
    },
  };
}
