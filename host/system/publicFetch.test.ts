/*
 * Checks which addresses count as public and how `publicFetch` behaves on redirects, private
 * targets and limits, without touching the real web. The injected `web` answers name lookups from
 * a table and leads each connection to a local server, whatever address was asked for. It also
 * records the addresses it was given, so the tests can tell where a request would have gone. The
 * local server plays the different sites by path alone.
 */
import { createServer, type Server } from "node:http";
import { connect, type AddressInfo } from "node:net";
import { gzipSync } from "node:zlib";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { isPublicAddress, publicFetch, type Web } from "./publicFetch";

it.each([
  ["93.184.216.34", true],
  ["2606:2800:220:1::1", true],
  ["127.0.0.1", false],
  ["10.1.2.3", false],
  ["172.31.0.1", false],
  ["172.32.0.1", true],
  ["192.168.1.1", false],
  ["169.254.169.254", false],
  ["100.100.0.1", false],
  ["0.0.0.0", false],
  ["255.255.255.255", false],
  ["::1", false],
  ["::", false],
  ["::ffff:127.0.0.1", false],
  ["64:ff9b::7f00:1", false],
  ["2002:7f00:1::", false],
  ["fd00::1", false],
  ["fe80::1", false],
  ["no address", false],
])("%s is public: %s", (address, expected) => {
  expect(isPublicAddress(address)).toBe(expected);
});

describe("fetching from the web", () => {
  // `both.test` has a public and a private address: one private address is enough to refuse the
  // name.
  const names: Record<string, string[]> = {
    "site.test": ["93.184.216.34"],
    "inside.test": ["192.168.0.10"],
    "both.test": ["93.184.216.34", "127.0.0.1"],
  };
  let server: Server;
  let web: Web;
  const connected: string[][] = [];

  beforeAll(async () => {
    server = createServer((request, response) => {
      const at = request.url ?? "";
      const goTo = (location: string): void => void response.writeHead(302, { Location: location }).end();
      if (at === "/moved") return goTo("/text");
      if (at === "/inside") return goTo("http://inside.test/secret");
      if (at === "/local") return goTo("http://127.0.0.1/secret");
      if (at === "/file") return goTo("file:///etc/passwd");
      if (at === "/round") return goTo("/round");
      // Sends one byte and never ends, so a reader gets away only through its time limit.
      if (at === "/silent") return void response.writeHead(200).write("a");
      if (at === "/packed") {
        // Far below 1000 bytes when packed and 5000 when unpacked, so the limit is passed only if
        // the unpacked bytes are counted.
        response.writeHead(200, { "Content-Encoding": "gzip" }).end(gzipSync("x".repeat(5000)));
        return;
      }
      if (at !== "/text") return void response.writeHead(404).end();
      response.end(`hello ${request.headers.host}`);
    }).listen(0, "127.0.0.1");
    await new Promise((resolve) => server.once("listening", resolve));
    const { port } = server.address() as AddressInfo;
    web = {
      lookUp: async (name) => names[name] ?? [],
      connect(addresses) {
        // Noted before the detour to the local server, so the list holds the addresses that were
        // asked for.
        connected.push(addresses);
        return connect(port, "127.0.0.1");
      },
    };
  });
  afterAll(() => {
    // The server itself never ends an answer such as `/silent`, and `close` alone could wait for
    // its connection.
    server.closeAllConnections();
    server.close();
  });

  async function read(address: string, largest = 1000, longest = 5000): Promise<string> {
    const answer = await publicFetch(address, { accept: "*/*", largest, longest }, web);
    const pieces: Buffer[] = [];
    for await (const piece of answer.body) pieces.push(piece);
    return `${answer.url} ${Buffer.concat(pieces).toString()}`;
  }

  it("follows a redirect and asks for the site by its name", async () => {
    expect(await read("http://site.test/moved")).toBe("http://site.test/text hello site.test");
  });

  it.each([
    ["http://inside.test/", "private network"],
    ["http://both.test/", "private network"],
    ["http://127.0.0.1/", "private network"],
    ["http://[::1]/", "private network"],
    ["http://2130706433/", "private network"],
    ["http://site.test/inside", "private network"],
    ["http://site.test/local", "private network"],
    ["http://site.test/file", "Only web addresses"],
    ["ftp://site.test/", "Only web addresses"],
    ["http://site.test/round", "without end"],
    ["http://site.test/nothing", "error (404)"],
  ])("refuses %s", async (address, reason) => {
    await expect(read(address)).rejects.toThrow(reason);
    // The list grows over the tests, so this also covers earlier connections. A refusal before
    // connecting adds nothing to it.
    expect(connected.flat().every(isPublicAddress)).toBe(true);
  });

  it("stops at the size and the time that were allowed", async () => {
    await expect(read("http://site.test/packed")).rejects.toThrow("larger than");
    // The size limit is not reached by a single byte, which leaves the 300 milliseconds as the
    // reason to stop.
    await expect(read("http://site.test/silent", 1000, 300)).rejects.toThrow("in time");
  });
});
