/*
 * Tests link cards and the check before framing against one HTTP server on this computer. For
 * cards, a substitute way to the outside gives each name an invented address but connects to the
 * test server, so the verdict on the address decides what is reached. The check before framing
 * goes through the real fetch instead. The server must be listening before any test runs, because
 * both ways need its port.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import { connect, type AddressInfo } from "node:net";
import { gzipSync } from "node:zlib";
import { afterAll, beforeAll, expect, it } from "vitest";
import { linkPreview } from "./linkPreview";
import type { Web } from "./publicFetch";
import { checkWebPage } from "./webPage";

const PICTURE = Buffer.from("89504e470d0a1a0a", "hex");
/**
 * Holds traps for the reader of the head: a title inside a comment, an entity, double quotes
 * within single ones, an unquoted attribute and content placed before property.
 */
const PAGE = `<!doctype html><head><!-- <title>No</title> --><title>Fish &amp; chips</title>
  <meta content='How "we" fry' property=og:description><meta property="og:image" content="/fish.png">
  <link rel="shortcut icon" href="icon.png"></head><body>${"x".repeat(1000)}`;

const pages: Record<string, (request: IncomingMessage, response: ServerResponse) => void> = {
  "/page": (_, response) =>
    response.writeHead(200, { "Content-Type": "text/html", "Content-Encoding": "gzip" }).end(gzipSync(PAGE)),
  "/prying": (_, response) =>
    response
      .writeHead(200, { "Content-Type": "text/html" })
      .end(`<title>Prying</title><meta property="og:image" content="http://intranet.example.org/fish.png">`),
  "/fish.png": (_, response) => response.writeHead(200, { "Content-Type": "image/png" }).end(PICTURE),
  "/to-inside": (_, response) =>
    response.writeHead(302, { Location: "http://intranet.example.org/page" }).end(),
  "/flood": (_, response) => {
    response.writeHead(200, { "Content-Type": "text/html" });
    // Writes until the buffer is full, then goes on at the next drain. The loop ends only once the
    // reader has dropped the connection.
    const more = (): void => {
      while (!response.destroyed && response.write("y".repeat(65_536)));
      response.once("drain", more);
    };
    more();
  },
  "/refuses": (_, response) =>
    response.writeHead(200, { "Content-Type": "text/html", "X-Frame-Options": "SAMEORIGIN" }).end(PAGE),
  "/book.pdf": (_, response) => response.writeHead(200, { "Content-Type": "application/pdf" }).end("%PDF"),
};

let server: Server;
/**
 * Set once the server listens, and read at each connect, so the object below can be built earlier.
 */
let port = 0;

/** The test's server stands for every name. */
const web: Web = {
  // The first address is in a private range and must be refused; the other is public and passes.
  lookUp: async (name) => [name.startsWith("intranet") ? "10.0.0.7" : "93.184.216.34"],
  connect: () => connect(port, "127.0.0.1"),
};

beforeAll(async () => {
  server = createServer((request, response) => {
    // Paths without an entry get a 404, which serves both the missing page and the missing icon.
    const page = pages[request.url ?? ""];
    if (page) page(request, response);
    else response.writeHead(404).end();
  });
  // Port 0 lets the system choose a free one.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  port = (server.address() as AddressInfo).port;
});
afterAll(() => {
  // Closing the server does not cut connections in use, so they are ended first.
  server.closeAllConnections();
  server.close();
});

it("reads a page's own words and pictures for its card", async () => {
  // In toEqual a key that is undefined equals one that is absent, so faviconData may be either.
  expect(await linkPreview("http://www.example.org/page", web)).toEqual({
    success: true,
    preview: {
      url: "http://www.example.org/page",
      kind: "web",
      title: "Fish & chips",
      siteName: "example.org",
      description: 'How "we" fry',
      image: "http://www.example.org/fish.png",
      imageData: `data:image/png;base64,${PICTURE.toString("base64")}`,
      // The page's own icon is not there.
      favicon: expect.stringContaining("domain=example.org") as string,
      faviconData: undefined,
    },
  });
});

it("leaves out a picture that is said to be in the own network", async () => {
  // Only the picture is dropped: the title shows that the card itself survives.
  expect(await linkPreview("http://www.example.org/prying", web)).toMatchObject({
    success: true,
    preview: { title: "Prying", image: undefined },
  });
});

it.each(["/to-inside", "/missing"])("has no card for %s", async (path) => {
  expect(await linkPreview(`http://www.example.org${path}`, web)).toMatchObject({ success: false });
});

// The flood holds no title, so the site's name takes its place.
it("reads only the beginning of a page that never ends", async () => {
  expect(await linkPreview("http://www.example.org/flood", web)).toMatchObject({
    success: true,
    preview: { title: "example.org" },
  });
});

it.each([
  ["/page", { framable: true, isPage: true, title: "Fish & chips" }],
  ["/refuses", { framable: false, isPage: true }],
  ["/book.pdf", { framable: false, isPage: false }],
])("tells before %s is put into a frame whether it will show", async (path, expected) => {
  // The server speaks plain HTTP, so the https attempt fails and checkWebPage tries again with
  // http, as it does for this computer. The PDF is no page by its type and therefore not framable
  // either, though no header forbids it.
  expect(await checkWebPage(`https://127.0.0.1:${port}${path}`, "Test")).toMatchObject(expected);
});
