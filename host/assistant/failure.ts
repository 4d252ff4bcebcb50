import { APICallError, RetryError } from "ai";
import { redactKeys } from "../log";
import { NoModel, type ChosenModel } from "./choose";

/** The provider ended its answer without saying that it was complete. */
export class BrokenOff extends Error {}

/** Why a model did not answer, as a whole sentence with the next step, in which no key can stand. */
export function modelFailure(error: unknown, { info, modelName, key, isLocal }: ChosenModel): string {
  const cause = causeOf(error);
  const { name } = info;
  if (cause instanceof NoModel) return cause.message;
  const connection = cause instanceof BrokenOff ? "broken" : connectionFault(cause);
  if (connection === "broken") return `The connection to ${name} broke before the answer was complete.`;
  if (connection === "none") {
    return isLocal
      ? `${name} does not answer. Start it on this computer and ask again.`
      : `${name} could not be reached. Check your connection and ask again.`;
  }
  if (!APICallError.isInstance(cause)) return `${name} could not answer: ${said(cause, key)}`;
  const { statusCode: status = 0, message } = cause;
  const fault = settingsFault(cause);
  if (fault === "no-key") return `${name} refused the key. Check it in Settings, under Providers.`;
  if (fault === "no-model") {
    return `${name} has no model "${modelName}". Choose another one in Settings, under Providers.`;
  }
  if (status === 402 || status === 429) {
    return `${name} takes no more questions for now: its limit is reached. Wait a moment and ask again.`;
  }
  if (status === 413 || /context.{0,20}(length|window)|too (long|large|many tokens)/i.test(message)) {
    return `This conversation is too long for ${modelName}. Clear the model's context or start a new chat.`;
  }
  if (status >= 500) return `${name} has a problem of its own (${status}). Try again later.`;
  return `${name} did not accept the question: ${said(cause, key)}`;
}

/** What the user can mend in the settings: the provider refuses the key, or has no such model. */
export function settingsFault(error: unknown): "no-key" | "no-model" | undefined {
  const cause = causeOf(error);
  if (!APICallError.isInstance(cause)) return undefined;
  const { statusCode: status, message } = cause;
  if (status === 401 || status === 403 || /api.?key/i.test(message)) return "no-key";
  if (status === 404 || /model.{0,80}(not found|does not exist)/i.test(message)) return "no-model";
  return undefined;
}

function causeOf(error: unknown): unknown {
  return RetryError.isInstance(error) ? error.lastError : error;
}

function said(error: unknown, key: string): string {
  const message = error instanceof Error ? error.message : String(error);
  const safe = redactKeys(key ? message.replaceAll(key, "…") : message).trim();
  const short = safe.length > 300 ? `${safe.slice(0, 299)}…` : safe || "it gave no reason";
  return /[.!?…]$/.test(short) ? short : `${short}.`;
}

/** Whether there was no connection at all, or one that broke. */
function connectionFault(error: unknown): "none" | "broken" | null {
  if (!(error instanceof Error)) return null;
  const code = (error as NodeJS.ErrnoException).code ?? "";
  if (/^(ECONNREFUSED|ENOTFOUND|EAI_AGAIN|EHOST|ENET|UND_ERR_CONNECT)/.test(code)) return "none";
  if (/^(ECONNRESET|EPIPE|ETIMEDOUT|UND_ERR)/.test(code)) return "broken";
  // An error that stands for several connection attempts has theirs.
  const causes = error instanceof AggregateError ? error.errors : [error.cause];
  return causes.map(connectionFault).find(Boolean) ?? (error.message === "terminated" ? "broken" : null);
}
