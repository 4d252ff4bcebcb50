/*
 * Runs a local HTTP server that speaks four model dialects and answers with scripted replies. The
 * start of the path picks the dialect; a posted request is recorded, checked by `refusalOf` and
 * then answered by `play`, which uses the dialect's entry in `speakers` for the wire format. The
 * record of requests and the queue of replies are shared by all dialects of a server, so the order
 * of arrival decides which request gets which reply.
 */
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import type { AIConfig, ProviderApi } from "../../bridge/assistant";
import { refusalOf } from "./modelRules";

/** What the scripted model does with one request. */
export interface ModelReply {
  /** Sent in pieces of a few characters, or as the pieces given here. */
  text?: string | string[];
  /** Tools it asks for. Arguments given as text are sent as they are, so that they can be broken. */
  calls?: { name: string; args: object | string }[];
  /** Refuses with this status instead, and `text` as the message. */
  status?: number;
  /** Reports this problem after the text, and ends. */
  problem?: string;
  /** Ends the connection after the text, without saying that the answer is complete. */
  cut?: boolean;
  /** Milliseconds before each piece. */
  pause?: number;
}

export interface ModelRequest {
  dialect: ProviderApi;
  model: string;
  headers: IncomingMessage["headers"];
  /** As it was sent. */
  body: string;
  /** The other side closed the connection before the answer was complete. */
  wasStopped: boolean;
}

export interface ModelServer {
  /** Where each dialect is spoken. */
  addresses: Record<ProviderApi, string>;
  /**
   * In the order in which their bodies were complete. Requests refused by the rules are included;
   * those with the wrong key and the GET requests for the model list are not.
   */
  requests: ModelRequest[];
  /** Replies for the next requests, in order. The last one answers all that follow. */
  reply(...replies: ModelReply[]): void;
  /** A configuration whose chat, handwriting and editor use this server. */
  config(dialect?: ProviderApi, provider?: string): AIConfig;
  stop(): Promise<void>;
}

export const SCRIPTED_MODEL = "scripted-1";
/** A key that every service refuses. */
export const WRONG_KEY = "wrong-key";

const PATHS: Record<ProviderApi, string> = {
  "google-genai": "/google",
  "anthropic-messages": "/anthropic",
  "openai-completions": "/openai",
  ollama: "/ollama",
};

const PROVIDERS: Record<ProviderApi, string> = {
  "google-genai": "google",
  "anthropic-messages": "anthropic",
  "openai-completions": "openai",
  ollama: "ollama",
};

/** Plays model services of all four dialects on this computer, and keeps what they were asked. */
export async function startModels(...first: ModelReply[]): Promise<ModelServer> {
  let replies = first.length > 0 ? first : [{ text: "Hello." }];
  const requests: ModelRequest[] = [];
  const server = createServer((request, response) => {
    const url = request.url ?? "";
    // The added slash makes the prefix match a whole path segment.
    const dialect = (Object.keys(PATHS) as ProviderApi[]).find((key) => url.startsWith(`${PATHS[key]}/`));
    if (!dialect) return void response.writeHead(404).end();
    // The header that carries the key differs between dialects, so all of them are searched as one
    // text. This stands before the GET branch, so the wrong key cannot list the models either.
    if (JSON.stringify(request.headers).includes(WRONG_KEY)) {
      const status = dialect === "google-genai" ? 400 : 401;
      return sendJson(response, speakers[dialect].problem("API key not valid.", status), status);
    }
    if (request.method === "GET") return sendJson(response, listOf(dialect));
    const chunks: Buffer[] = [];
    request.on("data", (chunk: Buffer) => chunks.push(chunk));
    request.on("end", () => {
      const body = Buffer.concat(chunks).toString("utf8");
      // Google's dialect names the model in the address:
      // `/google/models/scripted-1:streamGenerateContent` gives `scripted-1`. The others name it
      // in the body.
      const model = /models\/([^:]+):/.exec(url)?.[1] ?? (JSON.parse(body) as { model: string }).model;
      const record = { dialect, model, headers: request.headers, body, wasStopped: false };
      requests.push(record);
      // `close` also follows a complete answer, and `writableFinished` tells the two apart. The
      // record is already in `requests` and changes there later. A reply with `cut` sets the flag
      // too, since the response is destroyed before it has finished.
      response.on("close", () => (record.wasStopped = !response.writableFinished));
      const refusal = refusalOf(dialect, body);
      // A refusal returns before a reply is taken, so the scripted one is still there for the next
      // request.
      if (refusal) return sendJson(response, speakers[dialect].problem(refusal, 400), 400);
      // With replies A and B, the requests get A, B, B and so on, because the last one is never
      // shifted out. After `reply()` without arguments the list is empty, and `{}` makes an answer
      // without text.
      const reply = (replies.length > 1 ? replies.shift() : replies[0]) ?? {};
      // Google's dialect asks for a stream in the address, the others in the body. A request that
      // does neither gets its answer in one piece.
      const isStream = url.includes("streamGenerate") || /"stream": ?true/.test(body);
      void play(response, speakers[dialect], reply, isStream);
    });
  });
  // Port 0 lets the system choose a free port, so several servers can run side by side. The number
  // is known only once the server listens, which is why the addresses are put together afterwards.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const addresses = Object.fromEntries(
    Object.entries(PATHS).map(([dialect, path]) => [dialect, `${origin}${path}`]),
  ) as ModelServer["addresses"];

  return {
    addresses,
    requests,
    // Replaces what is left of the queue instead of adding to it. An answer that is already
    // playing keeps its own reply.
    reply: (...next) => void (replies = next),
    config(dialect = "openai-completions", provider = PROVIDERS[dialect]) {
      // With the default dialect this is `openai/scripted-1`.
      const pin = `${provider}/${SCRIPTED_MODEL}`;
      return {
        provider,
        modelName: SCRIPTED_MODEL,
        taskModels: { handwriting: pin, editor: pin },
        adapters: {
          [provider]: {
            enabled: true,
            apiKey: "scripted-key",
            baseUrl: addresses[dialect],
            pinnedModels: [SCRIPTED_MODEL],
          },
        },
      };
    },
    stop: () =>
      new Promise((resolve) => {
        // `close` takes no new connections but waits for the open ones, which a paused reply could
        // hold for long. Closing those as well lets the callback run.
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

function listOf(dialect: ProviderApi): object {
  const ids = [SCRIPTED_MODEL, "scripted-2"];
  if (dialect === "google-genai") return { models: ids.map((id) => ({ name: `models/${id}` })) };
  if (dialect === "ollama") return { models: ids.map((name) => ({ name })) };
  return { data: ids.map((id) => ({ id })) };
}

function sendJson(response: ServerResponse, value: unknown, status = 200): void {
  response.writeHead(status, { "content-type": "application/json" }).end(JSON.stringify(value));
}

async function play(
  response: ServerResponse,
  speaker: Speaker,
  { text = "", calls = [], status, problem, cut, pause = 0 }: ModelReply,
  isStream: boolean,
): Promise<void> {
  // A text of 50 characters goes out as 24, 24 and 2. `[\s\S]` also takes line breaks, which a dot
  // would skip, and an empty text gives null and so no pieces.
  const pieces = Array.isArray(text) ? text : (text.match(/[\s\S]{1,24}/g) ?? []);
  // This has to come before any header is written, as the status cannot change later.
  if (status) return sendJson(response, speaker.problem(pieces.join(""), status), status);
  // Here `pause` counts once for the whole answer, and `problem` and `cut` have no effect.
  if (!isStream) {
    await wait(pause);
    return sendJson(response, speaker.whole(pieces.join(""), calls));
  }
  response.writeHead(200, { "content-type": speaker.type });
  response.write(speaker.begin());
  for (const piece of pieces) {
    if (pause > 0) await wait(pause);
    // The client may have left during the pause or while `drained` was waiting.
    if (response.destroyed) return;
    // False means that the buffer is full. Waiting lets the client's reading speed hold the stream
    // back.
    if (!response.write(speaker.piece(piece))) await drained(response);
  }
  if (cut) {
    // What was written must have left before the connection goes.
    await wait(30);
    // `end` would finish the response properly, and the client could not tell that it was cut.
    response.destroy();
    return;
  }
  // Status 200 has already gone out, so the problem must travel inside the stream.
  if (problem) return void response.end(speaker.event(speaker.problem(problem, 500)));
  // Calls count from 1 because block 0 of the Anthropic stream is the text; `openAiCall` subtracts
  // the 1 again.
  calls.forEach((call, index) => response.write(speaker.call(call, index + 1)));
  response.end(speaker.end(calls.length > 0));
}

function wait(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/**
 * Resolves on `close` too, as a client that has left never drains the buffer and `play` would
 * hang. Both listeners go whichever event comes first, so they do not pile up over a long stream.
 */
function drained(response: ServerResponse): Promise<void> {
  return new Promise((resolve) => {
    const goOn = (): void => {
      response.off("drain", goOn).off("close", goOn);
      resolve();
    };
    response.on("drain", goOn).on("close", goOn);
  });
}

type Call = NonNullable<ModelReply["calls"]>[number];

/**
 * How one dialect words an answer. For a stream `play` uses `begin`, a `piece` for each part of
 * the text, a `call` for each tool and then `end`; `whole` stands for all of these when nothing is
 * streamed. `problem` builds the body of a refusal, which `event` can wrap for the stream.
 */
interface Speaker {
  type: string;
  begin(): string;
  piece(text: string): string;
  call(call: Call, index: number): string;
  end(hasCalls: boolean): string;
  whole(text: string, calls: Call[]): object;
  problem(message: string, status: number): Record<string, unknown>;
  /** Something else than text in the stream. */
  event(value: Record<string, unknown>): string;
}

/**
 * The blank line ends a server-sent event; without it the client would go on waiting for the rest.
 */
const event = (value: object): string => `data: ${JSON.stringify(value)}\n\n`;
/**
 * Anthropic's events carry their type twice, so `message_stop` stands in the `event:` line and
 * again in the data.
 */
const named = (value: Record<string, unknown>): string => `event: ${String(value.type)}\n${event(value)}`;
const line = (value: object): string => `${JSON.stringify(value)}\n`;
/**
 * Text stays untouched, so a broken `{"a":` reaches the client broken, while the object `{ a: 1 }`
 * becomes `{"a":1}`.
 */
const argsText = ({ args }: Call): string => (typeof args === "string" ? args : JSON.stringify(args));

const openAiChunk = (delta: object, finish: string | null = null): string =>
  event({
    id: "answer",
    object: "chat.completion.chunk",
    created: 0,
    model: SCRIPTED_MODEL,
    choices: [{ index: 0, delta, finish_reason: finish }],
  });
/**
 * The number in the id keeps the calls of one answer apart when they are made in the same
 * millisecond.
 */
const openAiCall = (call: Call, index: number): object => ({
  index: index - 1,
  id: `call_${Date.now()}_${index}`,
  type: "function",
  function: { name: call.name, arguments: argsText(call) },
});
const openAiUsage = { prompt_tokens: 12, completion_tokens: 5, total_tokens: 17 };
const anthropicUsage = { input_tokens: 12, output_tokens: 5 };
const googleUsage = { promptTokenCount: 12, candidatesTokenCount: 5, totalTokenCount: 17 };
/**
 * JSON leaves out an undefined `finishReason`, so pieces and calls carry none and only the closing
 * event does.
 */
const googleContent = (parts: object[], finishReason?: string): object => ({
  candidates: [{ content: { role: "model", parts }, index: 0, finishReason }],
  usageMetadata: googleUsage,
});
/**
 * Arguments are an object in this dialect, so text cannot be passed on as it is and becomes an
 * empty object.
 */
const googleCall = ({ name, args }: Call): object => ({
  functionCall: { name, args: typeof args === "string" ? {} : args },
});
const ollamaCall = ({ name, args }: Call): object => ({ function: { name, arguments: args } });

const speakers: Record<ProviderApi, Speaker> = {
  "openai-completions": {
    type: "text/event-stream",
    begin: () => openAiChunk({ role: "assistant", content: "" }),
    piece: (content) => openAiChunk({ content }),
    call: (call, index) => openAiChunk({ tool_calls: [openAiCall(call, index)] }),
    // The reason comes first, then the usage with no choices, then the end mark, which is not JSON
    // and therefore does not go through `event`.
    end: (hasCalls) =>
      openAiChunk({}, hasCalls ? "tool_calls" : "stop") +
      event({ id: "answer", object: "chat.completion.chunk", created: 0, choices: [], usage: openAiUsage }) +
      "data: [DONE]\n\n",
    whole: (content, calls) => ({
      id: "answer",
      object: "chat.completion",
      created: 0,
      model: SCRIPTED_MODEL,
      choices: [
        {
          index: 0,
          message: {
            role: "assistant",
            content,
            ...(calls.length > 0 && { tool_calls: calls.map((call, index) => openAiCall(call, index + 1)) }),
          },
          finish_reason: "stop",
        },
      ],
      usage: openAiUsage,
    }),
    problem: (message) => ({ error: { message, type: "invalid_request_error", param: null, code: null } }),
    event,
  },
  "anthropic-messages": {
    type: "text/event-stream",
    // The text block is opened right away, since each later delta refers to a block by its index.
    begin: () =>
      named({
        type: "message_start",
        message: {
          id: "answer",
          type: "message",
          role: "assistant",
          model: SCRIPTED_MODEL,
          content: [],
          stop_reason: null,
          usage: anthropicUsage,
        },
      }) + named({ type: "content_block_start", index: 0, content_block: { type: "text", text: "" } }),
    piece: (text) => named({ type: "content_block_delta", index: 0, delta: { type: "text_delta", text } }),
    // The block starts with an empty `input`; the arguments follow as text in a delta, which is
    // how broken ones can be sent.
    call: (call, index) =>
      [
        {
          type: "content_block_start",
          index,
          content_block: { type: "tool_use", id: `call_${Date.now()}_${index}`, name: call.name, input: {} },
        },
        {
          type: "content_block_delta",
          index,
          delta: { type: "input_json_delta", partial_json: argsText(call) },
        },
        { type: "content_block_stop", index },
      ]
        .map(named)
        .join(""),
    end: (hasCalls) =>
      [
        {
          type: "message_delta",
          delta: { stop_reason: hasCalls ? "tool_use" : "end_turn", stop_sequence: null },
          usage: anthropicUsage,
        },
        { type: "message_stop" },
      ]
        .map(named)
        .join(""),
    whole: (text) => ({
      id: "answer",
      type: "message",
      role: "assistant",
      model: SCRIPTED_MODEL,
      content: [{ type: "text", text }],
      stop_reason: "end_turn",
      stop_sequence: null,
      usage: anthropicUsage,
    }),
    problem: (message) => ({ type: "error", error: { type: "api_error", message } }),
    event: named,
  },
  "google-genai": {
    type: "text/event-stream",
    begin: () => "",
    piece: (text) => event(googleContent([{ text }])),
    call: (call) => event(googleContent([googleCall(call)])),
    // The reason is STOP with or without calls; the client has to find those in the parts.
    end: () => event(googleContent([], "STOP")),
    whole: (text, calls) => googleContent([{ text }, ...calls.map(googleCall)], "STOP"),
    problem: (message, code) => ({ error: { code, message, status: "INTERNAL" } }),
    event,
  },
  ollama: {
    type: "application/x-ndjson",
    begin: () => "",
    piece: (content) => line({ message: { role: "assistant", content }, done: false }),
    call: (call) =>
      line({ message: { role: "assistant", content: "", tool_calls: [ollamaCall(call)] }, done: false }),
    // `done: true` marks the answer as complete, and it is what a cut stream lacks.
    end: () => line({ done: true, done_reason: "stop", prompt_eval_count: 12, eval_count: 5 }),
    whole: (content) => ({ message: { role: "assistant", content }, done: true }),
    problem: (message) => ({ error: message }),
    event: line,
  },
};
