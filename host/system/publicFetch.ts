import { lookup } from "node:dns/promises";
import { request as requestPlain, type IncomingHttpHeaders, type IncomingMessage } from "node:http";
import { request as requestSecure } from "node:https";
import { BlockList, connect, isIP, type LookupFunction, type Socket } from "node:net";
import { connect as secure } from "node:tls";
import { createUnzip } from "node:zlib";

/** The way to the outside. Tests put a server of their own in its place. */
export interface Web {
  /** Every address that a name stands for. */
  lookUp(name: string): Promise<string[]>;
  /** Connects to one of these addresses and no other. */
  connect(addresses: string[], port: number): Socket;
}

export interface PublicAnswer {
  /** Where redirects ended. */
  url: string;
  headers: IncomingHttpHeaders;
  /** Fails when the answer grows too large, stops or takes too long. Read it, or call `close`. */
  body: AsyncIterable<Buffer>;
  close(): void;
}

interface Limits {
  accept: string;
  /** In bytes. */
  largest: number;
  /** In milliseconds, redirects included. */
  longest: number;
}

const MOST_REDIRECTS = 5;
const LONGEST_SILENCE = 20_000;

/**
 * Fetches an address that a document, a model or another site named. Such an address may point into the
 * user's own network, so each name is resolved first, and only public addresses are connected to. Throws
 * whole sentences that are fit to show.
 */
export async function publicFetch(address: string, limits: Limits, web = realWeb): Promise<PublicAnswer> {
  const signal = AbortSignal.timeout(limits.longest);
  let url = webAddress(address);
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects += 1) {
    const answer = await ask(url, limits.accept, signal, web).catch((error: unknown) => {
      throw new Error(sentenceFor(error, signal), { cause: error });
    });
    const status = answer.statusCode ?? 0;
    const target = answer.headers.location;
    if (status >= 300 && status < 400 && target !== undefined) {
      answer.destroy();
      url = webAddress(target, url);
      continue;
    }
    if (status !== 200) {
      answer.destroy();
      throw new Error(`The site answered with an error (${status}).`);
    }
    return {
      url: url.href,
      headers: answer.headers,
      body: bodyOf(answer, limits.largest, signal),
      close: () => answer.destroy(),
    };
  }
  throw new Error("The site sends on to other addresses without end.");
}

function webAddress(address: string, base?: URL): URL {
  const url = URL.canParse(address, base) ? new URL(address, base) : null;
  if (!url || !/^https?:$/.test(url.protocol)) throw new Error("Only web addresses can be fetched.");
  return url;
}

async function ask(url: URL, accept: string, signal: AbortSignal, web: Web): Promise<IncomingMessage> {
  const name = url.hostname.replace(/^\[|\]$/g, "");
  const addresses = isIP(name) ? [name] : await web.lookUp(name);
  if (addresses.length === 0 || !addresses.every(isPublicAddress)) {
    throw new Refusal("This address leads into a private network, so it is not fetched.");
  }
  const isSecure = url.protocol === "https:";
  const defaultPort = isSecure ? 443 : 80;
  const port = Number(url.port) || defaultPort;
  return new Promise((resolve, reject) => {
    const request = (isSecure ? requestSecure : requestPlain)(url, {
      signal,
      defaultPort,
      timeout: LONGEST_SILENCE,
      headers: { Accept: accept, "Accept-Encoding": "identity", "User-Agent": "Mozilla/5.0 Quillmar" },
      createConnection() {
        const socket = web.connect(addresses, port);
        return isSecure ? secure({ socket, servername: isIP(name) ? undefined : name }) : socket;
      },
    });
    request.once("timeout", () => request.destroy(new Refusal("The site did not answer in time.")));
    request.once("error", reject);
    request.once("response", resolve);
    request.end();
  });
}

async function* bodyOf(
  answer: IncomingMessage,
  largest: number,
  signal: AbortSignal,
): AsyncGenerator<Buffer> {
  const isPacked = /gzip|deflate/i.test(answer.headers["content-encoding"] ?? "");
  const source = isPacked ? answer.pipe(createUnzip()) : answer;
  if (isPacked) answer.once("error", (error) => source.destroy(error));
  let size = 0;
  try {
    for await (const piece of source as AsyncIterable<Buffer>) {
      size += piece.length;
      if (size > largest) {
        throw new Refusal(`This is larger than the ${Math.round(largest / 1e6)} MB that can be fetched.`);
      }
      yield piece;
    }
  } catch (error) {
    throw new Error(sentenceFor(error, signal), { cause: error });
  } finally {
    answer.destroy();
  }
}

const closed = new BlockList();
for (const range of [
  "0.0.0.0/8",
  "10.0.0.0/8",
  "100.64.0.0/10",
  "127.0.0.0/8",
  "169.254.0.0/16",
  "172.16.0.0/12",
  "192.0.0.0/24",
  "192.0.2.0/24",
  "192.88.99.0/24",
  "192.168.0.0/16",
  "198.18.0.0/15",
  "198.51.100.0/24",
  "203.0.113.0/24",
  "224.0.0.0/3",
]) {
  const [network = "", bits] = range.split("/");
  closed.addSubnet(network, Number(bits), "ipv4");
}
const open6 = new BlockList();
open6.addSubnet("2000::", 3, "ipv6");
const closed6 = new BlockList();
// Examples, and the ranges that carry an older address inside, a private one too.
for (const [network, bits] of [
  ["2001::", 23],
  ["2001:db8::", 32],
  ["2002::", 16],
] as const) {
  closed6.addSubnet(network, bits, "ipv6");
}

/** Whether an address belongs to the internet and not to this computer or its network. */
export function isPublicAddress(address: string): boolean {
  if (isIP(address) === 4) return !closed.check(address, "ipv4");
  return isIP(address) === 6 && open6.check(address, "ipv6") && !closed6.check(address, "ipv6");
}

const realWeb: Web = {
  async lookUp(name) {
    return (await lookup(name, { all: true })).map((found) => found.address);
  },
  connect(addresses, port) {
    const found = addresses.map((address) => ({ address, family: isIP(address) }));
    // The name must not be resolved a second time: the answer could be another one.
    const pinned: LookupFunction = (_name, options, answer) =>
      options.all ? answer(null, found) : answer(null, found[0]!.address, found[0]!.family);
    return connect({ host: "pinned.invalid", port, lookup: pinned, autoSelectFamily: true });
  },
};

/** Carries a sentence that is shown as it stands. */
class Refusal extends Error {}

function sentenceFor(error: unknown, signal: AbortSignal): string {
  if (error instanceof Refusal) return error.message;
  if (signal.aborted) return "The site did not answer in time.";
  const code = (error as NodeJS.ErrnoException).code ?? "";
  if (/ENOTFOUND|EAI_AGAIN/.test(code)) return "This address was not found.";
  if (code === "ECONNREFUSED") return "Nothing answers at this address.";
  if (/CERT|SSL|TLS/i.test(code)) return "The connection to this site is not secure.";
  return "The site could not be reached.";
}
