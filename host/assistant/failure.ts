import { APICallError, RetryError } from "ai";
import { redactKeys } from "../log";
import { NoModel, type ChosenModel } from "./choose";

/** The provider ended its answer without saying that it was complete. */
export class BrokenOff extends Error {}

type Failure =
  | "unreachable"
  | "broken"
  | "key"
  | "model"
  | "limit"
  | "credit"
  | "forbidden"
  | "length"
  | "trouble"
  | "question"
  | "unknown";

/** Why a model did not answer, as a whole sentence with the next step, in which no key can stand. */
export function modelFailure(error: unknown, chosen: ChosenModel): string {
  const cause = causeOf(error);
  const { info, modelName, key, isLocal } = chosen;
  const { name } = info;
  if (cause instanceof NoModel) return cause.message;
  switch (failureOf(cause, isLocal)) {
    case "broken":
      return `The connection to ${name} broke before the answer was complete.`;
    case "unreachable":
      return isLocal
        ? `${name} does not answer. Start it on this computer and ask again.`
        : `${name} could not be reached. Check your connection and ask again.`;
    case "key":
      return `${name} refused the key. Check it in Settings, under Providers.`;
    case "model":
      return `${name} has no model "${modelName}". Choose another one in Settings, under Providers.`;
    case "limit":
      return `${name} takes no more questions for now: its limit is reached. Wait a moment and ask again.`;
    case "credit":
      return `Your credit with ${name} is used up. Top it up there, or choose another model.`;
    case "forbidden":
      return `${name} does not allow this: ${said(cause, key)}`;
    case "length":
      return `This conversation is too long for ${modelName}. Clear the model's context or start a new chat.`;
    case "trouble":
      return `${name} has a problem of its own. Try again later.`;
    case "question":
      return `${name} did not accept the question: ${said(cause, key)}`;
    default:
      return `${name} could not answer: ${said(cause, key)}`;
  }
}

/** What the user can mend in the settings: the provider refuses the key, or has no such model. */
export function settingsFault(error: unknown): "no-key" | "no-model" | undefined {
  const failure = failureOf(causeOf(error), false);
  return failure === "key" ? "no-key" : failure === "model" ? "no-model" : undefined;
}

/** Whether the model cannot use tools, or its server is not set up for them. */
export function refusesTools(error: unknown): boolean {
  const cause = causeOf(error);
  return (
    APICallError.isInstance(cause) &&
    /support.{0,20}\btool|\btool.{0,60}(support|require)|function calling/i.test(cause.message)
  );
}

/** Whether it was about what the question held, so that the same content would be refused again. */
export function refusesContent(error: unknown, { isLocal }: ChosenModel): boolean {
  return ["question", "length"].includes(failureOf(causeOf(error), isLocal));
}

function causeOf(error: unknown): unknown {
  return RetryError.isInstance(error) ? error.lastError : error;
}

function failureOf(cause: unknown, isLocal: boolean): Failure {
  if (cause instanceof BrokenOff) return "broken";
  const connection = connectionFault(cause);
  if (connection) return connection;
  if (!APICallError.isInstance(cause)) return "unknown";
  const { statusCode: status = 0, message, responseBody = "" } = cause;
  if (status === 402 || /insufficient_quota|credit balance/i.test(responseBody)) return "credit";
  if (status === 401 || /api.?key/i.test(message)) return "key";
  if (status === 404 || /model.{0,80}(not found|does not exist)/i.test(message)) return "model";
  if (status === 429) return "limit";
  if (status === 403) return "forbidden";
  if (status === 413 || /context.{0,20}(length|window)|too (long|large|many tokens)/i.test(message)) {
    return "length";
  }
  // What a program on this computer reports is about this question, such as too little memory for it.
  return status >= 500 && !isLocal ? "trouble" : "question";
}

function said(error: unknown, key: string): string {
  // A problem within a stream comes as the provider wrote it.
  const { message = String(error) } = (error ?? {}) as { message?: string };
  const safe = redactKeys(key ? message.replaceAll(key, "…") : message).trim();
  const short = safe.length > 300 ? `${safe.slice(0, 299)}…` : safe || "it gave no reason";
  return /[.!?…]$/.test(short) ? short : `${short}.`;
}

/** Whether there was no connection at all, or one that broke. */
function connectionFault(error: unknown): "unreachable" | "broken" | null {
  if (!(error instanceof Error)) return null;
  const code = (error as NodeJS.ErrnoException).code ?? "";
  if (/^(ECONNREFUSED|ENOTFOUND|EAI_AGAIN|EHOST|ENET|UND_ERR_CONNECT)/.test(code)) return "unreachable";
  if (/^(ECONNRESET|EPIPE|ETIMEDOUT|UND_ERR)/.test(code)) return "broken";
  // An error that stands for several connection attempts has theirs.
  const causes = error instanceof AggregateError ? error.errors : [error.cause];
  return causes.map(connectionFault).find(Boolean) ?? (error.message === "terminated" ? "broken" : null);
}
