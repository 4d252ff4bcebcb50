/*
 * Runs storeWebPdf against a local HTTP server instead of the real network. The web passed in
 * answers every lookup with a fixed address, while its connect ignores that and goes to the
 * server's port, so the made-up host papers.test works. All cases share one server and one folder.
 */
import { mkdtemp, readFile, rm } from "node:fs/promises";
import { createServer, type Server } from "node:http";
import { connect, type AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import { textPage, writePdf } from "../../journeys/support/pdf";
import type { Web } from "../system/publicFetch";
import { storeWebPdf } from "./webPdf";

const paper = writePdf([textPage(["A paper"])]);
let server: Server;
let web: Web;
let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "quillmar-web-pdf-"));
  server = createServer((request, response) => {
    if (request.url === "/slow%20paper.pdf" || request.url === "/100%.pdf") {
      // The first bytes arrive one by one.
      response.writeHead(200, { "Content-Type": "application/octet-stream" });
      // Two bytes are too few for "%PDF-", so the signature is found only if storeWebPdf joins the
      // pieces.
      response.write(paper.subarray(0, 2));
      setTimeout(() => response.end(paper.subarray(2)), 20);
    } else if (request.url === "/empty.pdf") response.end();
    else if (request.url === "/data.pdf") response.end(Buffer.alloc(5000, 7));
    else response.writeHead(200, { "Content-Type": "text/html" }).end("<!doctype html>Log in to read %PDF");
  }).listen(0, "127.0.0.1");
  await new Promise((resolve) => server.once("listening", resolve));
  const { port } = server.address() as AddressInfo;
  web = { lookUp: async () => ["93.184.216.34"], connect: () => connect(port, "127.0.0.1") };
});
afterAll(async () => {
  server.closeAllConnections();
  server.close();
  await rm(folder, { recursive: true });
});

// The second name holds a lone percent sign, which is no valid escape and must come through as it
// is.
it.each([
  ["/slow%20paper.pdf", "slow paper.pdf"],
  ["/100%.pdf", "100%.pdf"],
])("keeps the PDF at %s byte for byte, whatever the server calls it", async (at, name) => {
  const file = await storeWebPdf(`http://papers.test${at}`, folder, web);
  expect(path.basename(file)).toBe(name);
  expect((await readFile(file)).equals(paper)).toBe(true);
});

// The 5000 bytes pass the 1024 within which the signature must begin to show, so reading stops
// early. The login page is shorter and is judged at its end; its "%PDF" lacks the dash.
it.each([
  ["/login", "leads to a web page, not to a PDF"],
  ["/data.pdf", "is not a PDF"],
  ["/empty.pdf", "answers nothing"],
])("refuses what %s answers", async (at, reason) => {
  await expect(storeWebPdf(`http://papers.test${at}`, folder, web)).rejects.toThrow(reason);
});
