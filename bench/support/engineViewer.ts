/*
 * Runs a small local server that gives out a viewer page, one PDF from memory, and the files of
 * the pdfjs-dist package that the page asks for. The page loads nothing of the engine until Open
 * is pressed; then it joins viewer, link service and find controller by one event bus and hands
 * over the document. Searches go out on that bus and their counts come back on it into the status
 * output. The caller has to call stop when it is done.
 */
import { readFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import path from "node:path";

/**
 * Browsers run a module script only under a JavaScript type, so .mjs has to be listed. What is not
 * listed goes out as application/wasm.
 */
const TYPES: Record<string, string> = { ".mjs": "text/javascript", ".css": "text/css" };

/** The PDF engine's own viewer component, as its package has it, on a page with nothing else. */
export async function serveEngineViewer(pdf: Buffer): Promise<{ address: string; stop(): void }> {
  const server = createServer((request, response) => {
    const name = request.url ?? "/";
    if (name === "/") response.setHeader("Content-Type", "text/html").end(PAGE);
    else if (name === "/book.pdf") {
      response.setHeader("Content-Type", "application/pdf").setHeader("Content-Length", pdf.length).end(pdf);
    } else {
      // The folder is relative to the working directory, so the process must be started where
      // node_modules lies. A file that cannot be read is answered with 404.
      readFile(path.join("node_modules/pdfjs-dist", path.normalize(name))).then(
        (file) =>
          response.setHeader("Content-Type", TYPES[path.extname(name)] ?? "application/wasm").end(file),
        () => response.writeHead(404).end(),
      );
    }
  }).listen(0, "127.0.0.1");
  // Port 0 lets the system choose a free port, which is known only once the server listens; the
  // address must not be read earlier.
  await new Promise((resolve) => server.once("listening", resolve));
  const { port } = server.address() as AddressInfo;
  return {
    address: `http://127.0.0.1:${port}/`,
    stop: () => {
      // Closing a server only stops new connections and waits for the open ones, so these are
      // ended first.
      server.closeAllConnections();
      server.close();
    },
  };
}

/**
 * The script takes the four controls by their position, so their order in the markup must stay.
 * The scale is set on "pagesinit", when the viewer has its pages. The count is written as "1/1",
 * the form that `watch.found` waits for in an element with the status role.
 */
const PAGE = `<!doctype html>
<link rel="stylesheet" href="/web/pdf_viewer.css" />
<style>
  body { margin: 0 }
  #container { position: absolute; inset: 40px 0 0; overflow: auto }
</style>
<div id="container"><div id="viewer" class="pdfViewer"></div></div>
<div id="controls">
  <button>Open</button>
  <input aria-label="Page" />
  <input aria-label="Find" />
  <output role="status"></output>
</div>
<script type="module">
  const [open, page, query, found] = document.getElementById("controls").children;
  open.onclick = async () => {
    const engine = await import("/build/pdf.min.mjs");
    const { EventBus, PDFFindController, PDFLinkService, PDFViewer } = await import("/web/pdf_viewer.mjs");
    engine.GlobalWorkerOptions.workerSrc = "/build/pdf.worker.min.mjs";
    const eventBus = new EventBus();
    const linkService = new PDFLinkService({ eventBus });
    const findController = new PDFFindController({ eventBus, linkService });
    const container = document.getElementById("container");
    const viewer = new PDFViewer({ container, eventBus, linkService, findController });
    linkService.setViewer(viewer);
    eventBus.on("pagesinit", () => (viewer.currentScale = 1.25 * 0.75));
    eventBus.on("updatefindmatchescount", ({ matchesCount }) => {
      found.textContent = matchesCount.current + "/" + matchesCount.total;
    });
    const pdf = await engine.getDocument({
      url: "/book.pdf",
      cMapUrl: "/cmaps/",
      standardFontDataUrl: "/standard_fonts/",
      wasmUrl: "/wasm/",
      iccUrl: "/iccs/",
    }).promise;
    viewer.setDocument(pdf);
    linkService.setDocument(pdf);
    page.onkeydown = ({ key }) => {
      if (key === "Enter") viewer.currentPageNumber = Number(page.value);
    };
    query.oninput = () =>
      eventBus.dispatch("find", { type: "", query: query.value, highlightAll: true, caseSensitive: false });
  };
</script>
`;
