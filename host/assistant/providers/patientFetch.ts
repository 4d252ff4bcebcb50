import { request as requestPlain } from "node:http";
import { request as requestSecure } from "node:https";
import { Readable } from "node:stream";

/**
 * Like `fetch`, which gives up after five minutes without a word. A model on the user's own computer may read
 * a long question for longer before it begins to answer.
 */
export const patientFetch: typeof fetch = (address, options = {}) => {
  const url = new URL(address instanceof Request ? address.url : address);
  const { method, body, signal } = options;
  const headers = Object.fromEntries(new Headers(options.headers));
  return new Promise((resolve, reject) => {
    const send = url.protocol === "https:" ? requestSecure : requestPlain;
    const request = send(url, { method, headers, signal: signal ?? undefined }, (response) => {
      const answer = Readable.toWeb(response) as ReadableStream<Uint8Array>;
      const { statusCode: status, headers: received } = response;
      resolve(new Response(answer, { status, headers: received as Record<string, string> }));
    });
    request.once("error", reject);
    request.end(body);
  });
};
