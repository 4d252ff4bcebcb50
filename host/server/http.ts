/*
 * Serves the interface, files by address, and the bridge routes for greeting, parcels, saves and
 * uploads. The order of checks in answer matters: the Host name first, then the three routes that
 * work without the cookie (keyed files, the alive challenge, the opening address with its key),
 * then the guard's full refusal, and only after it the bridge and the interface. Parcels and
 * deliveries are shared with the dispatcher, whose frames carry their names.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import path from "node:path";
import type { HostGreeting } from "../../bridge/rules/frames";
import { filePathOf } from "../../bridge/rules/fileAddress";
import { saveFile } from "../files/saveFile";
import { storeUpload } from "../files/uploads";
import type { Home } from "../home";
import { applicationRoot } from "../root";
import type { Deliveries, Parcels } from "./dispatch";
import { proofOf, type Guard } from "./guard";
import { PAGE_POLICY, PROJECT_FILE_POLICY, WORKER_POLICY } from "./policy";
import { sendFile } from "./sendFile";

const interfaceFolder = path.join(applicationRoot, "dist", "interface");

interface Services {
  home: Home;
  guard: Guard;
  parcels: Parcels;
  deliveries: Deliveries;
  /**
   * Called for each greeting request, so the answer can follow changes while the server runs.
   */
  greeting: () => HostGreeting;
}

/** Everything that windows ask over plain HTTP: the interface itself, files, and what is too large for the socket. */
export function createHttpServer(services: Services): Server {
  return createServer((request, response) => {
    answer(request, response, services).catch((error: unknown) => {
      services.home.log.write("http", `${request.method} failed: ${String(error)}`);
      // Once the headers are out the status cannot change, so the connection is cut to show that
      // the body is incomplete.
      if (!response.headersSent) plain(response, 500, "Something went wrong. The log file says more.");
      else response.destroy();
    });
  });
}

async function answer(request: IncomingMessage, response: ServerResponse, services: Services): Promise<void> {
  const { home, guard } = services;
  // The base only lets a bare path be parsed; what is used below is the path and the query.
  const url = new URL(request.url ?? "/", "http://host");
  // Checked here as well as in guard.refusal, because the next three routes answer before that
  // call is reached.
  if (guard.foreignHost(request)) return refuse(request, response, home, "a foreign Host name");

  // Pages of a project cannot send the cookie, so files have a key of their own in their address.
  if (url.pathname.startsWith(`/files/${home.fileKey}/`) && isRead(request)) {
    // The slash after the key stays: with a key K, "/files/K/a/b.html" is passed on as
    // "/a/b.html".
    return sendProjectFile(request, response, url.pathname.slice(`/files/${home.fileKey}`.length));
  }
  const challenge = url.searchParams.get("challenge");
  // Needs no cookie, as the reply is an HMAC over the challenge and does not contain the secret
  // itself.
  if (url.pathname === "/alive" && challenge) return plain(response, 200, proofOf(home.secret, challenge));

  const secret = url.searchParams.get("key");
  if (url.pathname === "/" && secret !== null) {
    if (!guard.opens(secret)) return refuse(request, response, home, "a wrong secret");
    // Exchanges the key in the address for a cookie that lasts 365 days, and redirects so that the
    // address left in the browser has no key. HttpOnly hides the cookie from scripts, and
    // SameSite=Strict keeps it off requests that other sites start.
    response.writeHead(303, {
      Location: "/",
      "Set-Cookie": `${guard.cookieName}=${home.secret}; HttpOnly; SameSite=Strict; Path=/; Max-Age=31536000`,
      "Referrer-Policy": "no-referrer",
      "Cache-Control": "no-store",
    });
    response.end();
    return;
  }

  const refusal = guard.refusal(request);
  if (refusal) return refuse(request, response, home, refusal);

  if (url.pathname === "/bridge/greeting") return json(response, JSON.stringify(services.greeting()));
  if (url.pathname.startsWith("/bridge/parcel/")) {
    const name = url.pathname.slice("/bridge/parcel/".length);
    if (request.method === "POST") {
      services.deliveries.deliver(name, (await readBody(request)).toString("utf8"));
      return json(response, "true");
    }
    // Taking a parcel removes it, so a second request for the same name gets the 404.
    const parcel = services.parcels.take(name);
    return parcel === null ? plain(response, 404, "This answer was fetched before.") : json(response, parcel);
  }
  if (url.pathname === "/bridge/file" && request.method === "PUT") {
    const file = path.resolve(url.searchParams.get("path") ?? "");
    return json(response, JSON.stringify(await saveFile(file, await readBody(request))));
  }
  if (url.pathname === "/bridge/upload" && request.method === "POST") {
    const name = url.searchParams.get("name") ?? "file";
    return json(response, JSON.stringify(await storeUpload(home, name, request)));
  }
  // Stands after the bridge routes, so that their POST and PUT requests are handled before other
  // writes are turned away.
  if (!isRead(request)) return plain(response, 405, "This address can only be read.");
  await sendInterface(request, response, decodeURIComponent(url.pathname));
}

async function sendInterface(
  request: IncomingMessage,
  response: ServerResponse,
  name: string,
): Promise<void> {
  const file = path.join(interfaceFolder, name === "/" ? "index.html" : path.normalize(name));
  // The separator matters: without it a sibling folder such as "interface-old" would also match as
  // a prefix.
  const inside = file.startsWith(interfaceFolder + path.sep);
  const isPage = file.endsWith(".html");
  const headers = {
    "Content-Security-Policy": /worker[^/]*\.m?js$/i.test(file) ? WORKER_POLICY : PAGE_POLICY,
    // Built files carry a hash of their content in their name.
    "Cache-Control": name.startsWith("/assets/") ? "public, max-age=31536000, immutable" : "no-cache",
    "Referrer-Policy": "no-referrer",
    ...(isPage ? { "X-Frame-Options": "DENY" } : {}),
  };
  // The inside test comes first, so sendFile is not called for a path beyond the interface folder.
  // A false from sendFile leads to the same 404.
  if (!inside || !(await sendFile(request, response, file, headers))) {
    plain(response, 404, "There is nothing at this address.");
  }
}

async function sendProjectFile(
  request: IncomingMessage,
  response: ServerResponse,
  name: string,
): Promise<void> {
  const file = filePathOf(name);
  const headers = {
    "Content-Security-Policy": PROJECT_FILE_POLICY,
    "Cache-Control": "no-cache",
    "Referrer-Policy": "no-referrer",
  };
  if (!(await sendFile(request, response, file, headers))) {
    plain(response, 404, `${path.basename(file)} is not there any more.`);
  }
}

function isRead(request: IncomingMessage): boolean {
  return request.method === "GET" || request.method === "HEAD";
}

function refuse(request: IncomingMessage, response: ServerResponse, home: Home, why: string): void {
  home.log.write("guard", `Refused ${request.method} because of ${why}.`);
  plain(response, 403, "Open the address that Quillmar printed when it started.");
}

function plain(response: ServerResponse, status: number, text: string): void {
  response.writeHead(status, {
    "Content-Type": "text/plain; charset=utf-8",
    "Content-Security-Policy": "default-src 'none'",
    "Cache-Control": "no-store",
  });
  response.end(text);
}

function json(response: ServerResponse, text: string | Buffer): void {
  response.writeHead(200, { "Content-Type": "application/json", "Cache-Control": "no-store" });
  response.end(text);
}

const LARGEST_BODY = 1 << 30;

/**
 * Holds the whole body in memory and counts as the pieces arrive, so an oversized one fails before
 * it is complete. Exactly 1 << 30 bytes, 1,073,741,824, still pass; one more throws, and
 * createHttpServer's handler answers with a 500.
 */
async function readBody(request: IncomingMessage): Promise<Buffer> {
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of request as AsyncIterable<Buffer>) {
    size += piece.length;
    if (size > LARGEST_BODY) throw new Error("The request is too large.");
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}
