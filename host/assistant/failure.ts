import { APICallError, NoSuchToolError, RetryError } from "ai";
import { redactKeys } from "../log";
import { NoModel, type ChosenModel } from "./choose";

/** The provider ended its answer without saying that it was complete. */
export class BrokenOff extends Error {}

/** Why a model did not answer, as a whole sentence with the next step, in which no key can stand. */
export function modelFailure(error: unknown, { info, modelName, key, isLocal }: ChosenModel): string {
  const cause = RetryError.isInstance(error) ? error.lastError : error;
  const { name } = info;
  if (cause instanceof NoModel) return cause.message;
  if (cause instanceof BrokenOff) return `The connection to ${name} broke before the answer was complete.`;
  if (NoSuchToolError.isInstance(cause)) return `The model asked for a tool that does not exist. Ask again.`;
  if (!APICallError.isInstance(cause)) {
    return isConnectionError(cause)
      ? `The connection to ${name} broke before the answer was complete.`
      : `${name} could not answer: ${said(cause, key)}`;
  }
  const { statusCode: status = 0, message } = cause;
  if (status === 401 || status === 403 || /api.?key/i.test(message)) {
    return `${name} refused the key. Check it in Settings, under Providers.`;
  }
  if (status === 404 || /model.{0,80}(not found|does not exist)/i.test(message)) {
    return `${name} has no model "${modelName}". Choose another one in Settings, under Providers.`;
  }
  if (status === 402 || status === 429) {
    return `${name} takes no more questions for now: its limit is reached. Wait a moment and ask again.`;
  }
  if (status === 413 || /context.{0,20}(length|window)|too (long|large|many tokens)/i.test(message)) {
    return `This conversation is too long for ${modelName}. Clear the model's context or start a new chat.`;
  }
  if (status >= 500) return `${name} has a problem of its own (${status}). Try again later.`;
  if (status === 0 || isConnectionError(cause.cause)) {
    return isLocal
      ? `${name} does not answer. Start it on this computer and ask again.`
      : `${name} could not be reached. Check your connection and ask again.`;
  }
  return `${name} did not accept the question: ${said(cause, key)}`;
}

function said(error: unknown, key: string): string {
  const message = error instanceof Error ? error.message : String(error);
  const safe = redactKeys(key ? message.replaceAll(key, "…") : message).trim();
  const short = safe.length > 300 ? `${safe.slice(0, 299)}…` : safe || "it gave no reason";
  return /[.!?…]$/.test(short) ? short : `${short}.`;
}

function isConnectionError(error: unknown): boolean {
  if (!(error instanceof Error)) return false;
  const code = (error as NodeJS.ErrnoException).code ?? "";
  return (
    /^(ECONN|EPIPE|ENOTFOUND|ETIMEDOUT|EHOST|ENET|UND_ERR)/.test(code) ||
    /^(terminated|fetch failed|other side closed)$/.test(error.message) ||
    isConnectionError(error.cause)
  );
}
