import { lookup } from "node:dns/promises";
import { request as httpRequest, type IncomingMessage } from "node:http";
import { request as httpsRequest } from "node:https";
import { BlockList, connect, isIP } from "node:net";
import type { Duplex, Readable } from "node:stream";
import { connect as connectSecurely } from "node:tls";
import { createBrotliDecompress, createGunzip, createInflate } from "node:zlib";

/** How the outside is reached. Tests put a server of their own in its place. */
export interface Network {
  /** Every address that a name stands for. */
  lookup(host: string): Promise<string[]>;
  connect(target: { address: string; port: number; host: string; secure: boolean }): Duplex;
}

export const internet: Network = {
  lookup: async (host) => (await lookup(host, { all: true })).map((found) => found.address),
  connect: ({ address, port, host, secure }) =>
    secure
      ? connectSecurely({ host: address, port, servername: isIP(host) ? undefined : host })
      : connect({ host: address, port }),
};

export interface WebAnswer {
  /** Where redirects ended. */
  url: string;
  mediaType: string;
  /** The beginning of the body, as much as was asked for. */
  bytes: Buffer;
  /** Whether that is all of it. */
  isWhole: boolean;
}

export interface FetchOptions {
  network: Network;
  signal: AbortSignal;
  /** The most bytes that are read of the body. */
  most: number;
  accept: string;
}

const MOST_REDIRECTS = 4;

/**
 * Reads a public web address that came out of a document or from a model. Each name is looked up here and
 * the connection goes to the address that was judged, so no name and no redirect leads into a private network.
 */
export async function fetchPublic(address: string, options: FetchOptions): Promise<WebAnswer> {
  let url = new URL(address);
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects += 1) {
    const answer = await ask(url, options);
    const next = answer.headers.location;
    const status = answer.statusCode ?? 0;
    if (status >= 300 && status < 400 && next) {
      answer.destroy();
      url = new URL(next, url);
      continue;
    }
    if (status < 200 || status >= 300) {
      answer.destroy();
      throw new Error(`The site answered with ${status}.`);
    }
    return { url: url.href, mediaType: mediaTypeOf(answer), ...(await readBody(answer, options.most)) };
  }
  throw new Error("The site leads from one address to the next.");
}

async function ask(url: URL, { network, signal, accept }: FetchOptions): Promise<IncomingMessage> {
  if (!/^https?:$/.test(url.protocol)) throw new Error("This is no web address.");
  const secure = url.protocol === "https:";
  const host = url.hostname.replace(/^\[|\]$/g, "");
  const addresses = isIP(host) ? [host] : await network.lookup(host);
  const [address] = addresses;
  if (!address || !addresses.every(isPublicAddress))
    throw new Error("This address is not on the public web.");
  const port = Number(url.port) || (secure ? 443 : 80);
  return new Promise((resolve, reject) => {
    const request = (secure ? httpsRequest : httpRequest)(url, {
      signal,
      createConnection: () => network.connect({ address, port, host, secure }),
      headers: {
        Accept: accept,
        "Accept-Encoding": "gzip, br",
        "Accept-Language": "en",
        "User-Agent": "Mozilla/5.0 (compatible; Quillmar link preview)",
      },
    });
    request.once("response", resolve).once("error", reject).end();
  });
}

function mediaTypeOf(answer: IncomingMessage): string {
  return answer.headers["content-type"]?.trim() ?? "";
}

async function readBody(
  answer: IncomingMessage,
  most: number,
): Promise<Pick<WebAnswer, "bytes" | "isWhole">> {
  const pieces: Buffer[] = [];
  let size = 0;
  try {
    for await (const piece of unpacked(answer) as AsyncIterable<Buffer>) {
      pieces.push(piece);
      size += piece.length;
      if (size > most) break;
    }
  } finally {
    answer.destroy();
  }
  return { bytes: Buffer.concat(pieces).subarray(0, most), isWhole: size <= most };
}

function unpacked(answer: IncomingMessage): Readable {
  const unpackers: Record<string, () => Duplex> = {
    gzip: createGunzip,
    br: createBrotliDecompress,
    deflate: createInflate,
  };
  const make = unpackers[answer.headers["content-encoding"] ?? ""];
  if (!make) return answer;
  const unpacker = make();
  answer.once("error", (error) => unpacker.destroy(error));
  return answer.pipe(unpacker);
}

const closed = new BlockList();
for (const [network, length] of [
  ["0.0.0.0", 8],
  ["10.0.0.0", 8],
  ["100.64.0.0", 10],
  ["127.0.0.0", 8],
  ["169.254.0.0", 16],
  ["172.16.0.0", 12],
  ["192.0.0.0", 24],
  ["192.0.2.0", 24],
  ["192.88.99.0", 24],
  ["192.168.0.0", 16],
  ["198.18.0.0", 15],
  ["198.51.100.0", 24],
  ["203.0.113.0", 24],
  ["224.0.0.0", 3],
] as const) {
  closed.addSubnet(network, length, "ipv4");
}
// Tunnels and examples inside the public range, which can stand for any IPv4 address.
for (const [network, length] of [
  ["2001::", 23],
  ["2001:db8::", 32],
  ["2002::", 16],
] as const) {
  closed.addSubnet(network, length, "ipv6");
}
const open = new BlockList();
open.addSubnet("2000::", 3, "ipv6");

/** Whether an address lies on the public web and not on this computer, its network or a reserved range. */
export function isPublicAddress(address: string): boolean {
  if (isIP(address) === 4) return !closed.check(address, "ipv4");
  return isIP(address) === 6 && open.check(address, "ipv6") && !closed.check(address, "ipv6");
}
