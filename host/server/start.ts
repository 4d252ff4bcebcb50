/*
 * Joins the host's parts into one server and keeps an entry for each window. HTTP requests go to
 * the server from `createHttpServer`; upgrade requests pass the guard, become a socket and are
 * attached to the entry of their page id, or to a new one. From then on `readFrame` checks each
 * message before that entry's dispatcher gets it. Entries are not tied to a socket, so a window
 * that reconnects under the same id can find its state again. Parcels and deliveries are shared
 * between the windows and the HTTP side.
 */
import { randomUUID } from "node:crypto";
import type { Server } from "node:http";
import { homedir } from "node:os";
import type { AddressInfo } from "node:net";
import { WebSocketServer } from "ws";
import type { PageFrame } from "../../bridge/rules/frames";
import { families } from "../families";
import type { Home } from "../home";
import { applicationVersion } from "../root";
import { Deliveries, Dispatcher, memberNames, openFamilies, Parcels } from "./dispatch";
import { Guard } from "./guard";
import { createHttpServer } from "./http";
import { OpenPage } from "./pages";

export interface RunningHost {
  port: number;
  /** The address that opens a window, with the secret in it. */
  address: string;
  /** Ends what belongs to every window, then the server. */
  stop(): Promise<void>;
}

export async function startServer(home: Home, wantedPort: number | null): Promise<RunningHost> {
  let port = 0;
  // Passed as a function because the port is known only after `listen`, further down.
  const guard = new Guard(home, () => port);
  const parcels = new Parcels();
  const deliveries = new Deliveries();
  const pages = new Map<string, { page: OpenPage; dispatcher: Dispatcher }>();

  // This page serves just to learn the member names; it is not in `pages`, so no window can reach
  // it.
  const names = memberNames(families, openFamilies(families, new OpenPage("names", home, () => undefined)));
  const server = createHttpServer({
    home,
    guard,
    parcels,
    deliveries,
    greeting: () => ({
      version: applicationVersion,
      members: names,
      filesPath: `/files/${home.fileKey}`,
      platform: process.platform,
      homeFolder: homedir(),
    }),
  });

  const sockets = new WebSocketServer({ noServer: true, maxPayload: 64 << 20 });
  server.on("upgrade", (request, socket, head) => {
    const url = new URL(request.url ?? "/", "http://host");
    const refusal = url.pathname === "/bridge/socket" ? guard.refusal(request) : "an unknown address";
    if (refusal) {
      home.log.write("guard", `Refused a socket because of ${refusal}.`);
      // An upgrade brings a bare socket and no response object, so the answer is written by hand.
      socket.end("HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n");
      return;
    }
    sockets.handleUpgrade(request, socket, head, (connection) => {
      const id = url.searchParams.get("page") ?? randomUUID();
      const known = pages.get(id);
      const open = known ?? openPage(id);
      // Goes out before `attach`, so the window learns whether its state survived before it gets
      // anything that attaching sends.
      connection.send(JSON.stringify({ known: known !== undefined }));
      open.page.attach(connection);
      connection.on("error", () => connection.terminate());
      connection.on("message", (data) => {
        const frame = readFrame(String(data));
        if (frame) open.dispatcher.handle(frame);
        else home.log.write("socket", "Left out a message that is no call.");
      });
    });
  });

  function openPage(id: string): { page: OpenPage; dispatcher: Dispatcher } {
    const page = new OpenPage(id, home, () => pages.delete(id));
    const entry = {
      page,
      dispatcher: new Dispatcher(page, openFamilies(families, page), parcels, deliveries),
    };
    pages.set(id, entry);
    return entry;
  }

  // With null, a busy remembered port is swapped for a free one; a port given by the caller is
  // tried alone, and the start fails when it is busy.
  port = await listen(server, wantedPort ?? home.port ?? 0, wantedPort === null);
  await home.rememberPort(port);

  return {
    port,
    address: `http://127.0.0.1:${port}/?key=${home.secret}`,
    async stop() {
      // The entries are copied into an array first, because leaving may remove them from the map.
      const endings = [...pages.values()].map(({ page }) => page.leave());
      sockets.close();
      // `server.close` waits for open connections, so they are cut beforehand.
      server.closeAllConnections();
      await Promise.all([...endings, new Promise((resolve) => server.close(resolve))]);
    },
  };
}

function readFrame(text: string): PageFrame | null {
  try {
    const frame = JSON.parse(text) as Partial<Record<string, unknown>> | null;
    if (frame === null || typeof frame !== "object") return null;
    if (frame.bye === true) return { bye: true };
    // A call needs a number to match its answer to, a member, and either a list of values or a
    // parcel's name in their place.
    const isCall =
      typeof frame.id === "number" &&
      typeof frame.member === "string" &&
      (Array.isArray(frame.values) || typeof frame.parcel === "string");
    return isCall ? (frame as unknown as PageFrame) : null;
  } catch {
    return null;
  }
}

/** The wanted port, or any free one when it is busy and the user did not ask for it by name. */
function listen(server: Server, wanted: number, mayMove: boolean): Promise<number> {
  return new Promise((resolve, reject) => {
    const onError = (error: NodeJS.ErrnoException): void => {
      if (error.code === "EADDRINUSE" && mayMove && wanted !== 0) {
        console.log(`Port ${wanted} is busy, so another one is used.`);
        server.removeListener("error", onError);
        // Port 0 with `false` allows this one retry and no more.
        listen(server, 0, false).then(resolve, reject);
      } else reject(error);
    };
    server.once("error", onError);
    server.listen(wanted, "127.0.0.1", () => {
      // Once the promise is settled, this listener would swallow a later server error without a
      // trace.
      server.removeListener("error", onError);
      resolve((server.address() as AddressInfo).port);
    });
  });
}
