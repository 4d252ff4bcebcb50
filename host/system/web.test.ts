import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import { connect, type AddressInfo } from "node:net";
import { gzipSync } from "node:zlib";
import { afterAll, beforeAll, expect, it } from "vitest";
import { linkPreview } from "./linkPreview";
import { isPublicAddress, type Network } from "./publicWeb";
import { checkWebPage } from "./webPage";

const PICTURE = Buffer.from("89504e470d0a1a0a", "hex");
const PAGE = `<!doctype html><head><!-- <title>No</title> --><title>Fish &amp; chips</title>
  <meta content='How "we" fry' property=og:description><meta property="og:image" content="/fish.png">
  <link rel="shortcut icon" href="icon.png"></head><body>${"x".repeat(1000)}`;

const pages: Record<string, (request: IncomingMessage, response: ServerResponse) => void> = {
  "/page": (_, response) =>
    response.writeHead(200, { "Content-Type": "text/html", "Content-Encoding": "gzip" }).end(gzipSync(PAGE)),
  "/fish.png": (_, response) => response.writeHead(200, { "Content-Type": "image/png" }).end(PICTURE),
  "/to-inside": (_, response) =>
    response.writeHead(302, { Location: "http://intranet.example.org/page" }).end(),
  "/round": (_, response) => response.writeHead(302, { Location: "/round" }).end(),
  "/flood": (_, response) => {
    response.writeHead(200, { "Content-Type": "text/html" });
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
let port = 0;
const reached: string[] = [];

/** The test's server stands for every name; only the names' addresses differ. */
const network: Network = {
  lookup: async (host) => (host.startsWith("intranet") ? ["93.184.216.34", "10.0.0.7"] : ["93.184.216.34"]),
  connect({ host }) {
    reached.push(host);
    return connect(port, "127.0.0.1");
  },
};

beforeAll(async () => {
  server = createServer((request, response) => {
    const page = pages[request.url ?? ""];
    if (page) page(request, response);
    else response.writeHead(404).end();
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  port = (server.address() as AddressInfo).port;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

it("reads a page's own words and pictures for its card", async () => {
  expect(await linkPreview("http://www.example.org/page", network)).toEqual({
    success: true,
    preview: {
      url: "http://www.example.org/page",
      kind: "web",
      title: "Fish & chips",
      siteName: "example.org",
      description: 'How "we" fry',
      image: "http://www.example.org/fish.png",
      imageData: `data:image/png;base64,${PICTURE.toString("base64")}`,
      favicon: "http://www.example.org/icon.png",
      faviconData: undefined,
    },
  });
});

it.each([
  "http://intranet.example.org/page",
  "http://www.example.org/to-inside",
  "http://192.168.1.1/",
  "http://0x7f.1/page",
  "http://[::ffff:127.0.0.1.]/",
  "http://2130706433.org@127.0.0.1/page",
])("does not look into a private network through %s", async (address) => {
  reached.length = 0;
  expect(await linkPreview(address, network)).toMatchObject({ success: false });
  expect(reached.filter((host) => host !== "www.example.org")).toEqual([]);
});

it.each(["/round", "/missing"])("gives up on %s", async (path) => {
  expect(await linkPreview(`http://www.example.org${path}`, network)).toMatchObject({ success: false });
});

it("reads only the beginning of a page that never ends", async () => {
  expect(await linkPreview("http://www.example.org/flood", network)).toMatchObject({
    success: true,
    preview: { title: "example.org" },
  });
});

it.each([
  ["8.8.8.8", true],
  ["172.15.0.1", true],
  ["172.16.0.1", false],
  ["169.254.169.254", false],
  ["2606:4700::1111", true],
  ["::1", false],
  ["fe80::1", false],
  ["::ffff:8.8.8.8", false],
  ["64:ff9b::7f00:1", false],
  ["2002:7f00:1::", false],
])("%s is public: %s", (address, expected) => {
  expect(isPublicAddress(address)).toBe(expected);
});

it.each([
  ["/page", { framable: true, isPage: true, title: "Fish & chips" }],
  ["/refuses", { framable: false, isPage: true }],
  ["/book.pdf", { framable: false, isPage: false }],
])("tells before %s is put into a frame whether it will show", async (path, expected) => {
  expect(await checkWebPage(`https://127.0.0.1:${port}${path}`, "Test")).toMatchObject(expected);
});
