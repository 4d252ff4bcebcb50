/*
 * Covers one page element with selectable text and clickable links. The constructor attaches two
 * empty containers at once, then starts two independent async tasks that fill them, each catching
 * its own errors, so one layer can fail while the other still appears. Both tasks check a shared
 * removed flag after waiting, so a late result neither calls back nor logs.
 */
import { TextLayer, type PDFPageProxy } from "pdfjs-dist";
import type { Destination } from "../document/destination";
import { markText, type PageMark } from "./findMarks";

interface LayerEvents {
  /** The text can be marked now. */
  onText(): void;
  onFollow(destination: Destination): void;
  /** The page that a link leads to, for its name. */
  pageOf(destination: Destination): Promise<number | null>;
}

type Viewport = ReturnType<PDFPageProxy["getViewport"]>;

/** What lies over a drawn page: its text, to be selected and read out, and its links. */
export class PageLayers {
  private readonly text = layer("textLayer");
  private readonly links = layer("pdf-link-layer");
  private readonly textLayer: TextLayer;
  private isRemoved = false;
  private hasText = false;

  constructor(
    wrapper: HTMLElement,
    private readonly page: PDFPageProxy,
    private readonly events: LayerEvents,
  ) {
    const viewport = page.getViewport({ scale: 1 });
    wrapper.style.setProperty("--user-unit", String(page.userUnit));
    wrapper.append(this.text, this.links);
    this.textLayer = new TextLayer({
      textContentSource: page.streamTextContent(),
      container: this.text,
      viewport,
    });
    void this.showText();
    void this.showLinks(viewport);
  }

  /** Marks the hits of a search; an empty list takes the marks away. */
  mark(marks: PageMark[]): void {
    // A call before the text has rendered is dropped, not queued, so the caller has to mark again
    // once onText fires.
    if (this.hasText) markText(this.textLayer.textDivs, marks);
  }

  remove(): void {
    // The flag has to be set by the time the cancelled render rejects, or showText would log the
    // cancellation as a failure.
    this.isRemoved = true;
    this.textLayer.cancel();
    this.text.remove();
    this.links.remove();
  }

  private async showText(): Promise<void> {
    try {
      await this.textLayer.render();
      this.hasText = true;
      if (!this.isRemoved) this.events.onText();
    } catch (error) {
      if (!this.isRemoved) console.error("[PdfViewer] Text layer failed:", error);
    }
  }

  private async showLinks(viewport: Viewport): Promise<void> {
    try {
      const annotations = (await this.page.getAnnotations({ intent: "display" })) as LinkAnnotation[];
      if (this.isRemoved) return;
      const anchors = annotations.map((annotation) => this.linkFor(annotation, viewport));
      this.links.append(...anchors.filter((anchor) => anchor !== null));
    } catch (error) {
      if (!this.isRemoved) console.error("[PdfViewer] Link layer failed:", error);
    }
  }

  private linkFor({ subtype, rect, url, dest }: LinkAnnotation, viewport: Viewport): HTMLElement | null {
    // A url with any other scheme counts as none: the annotation is then dropped unless it also
    // has a dest. When both are usable, the url wins.
    const isExternal = typeof url === "string" && /^(https?|mailto):/i.test(url);
    if (subtype !== "Link" || !Array.isArray(rect) || !(isExternal || dest)) return null;
    // PDF heights grow upwards and pages can be rotated, so the two corners may come in any order.
    // On an upright page 792 high, heights 700 and 720 become 92 and 72, hence the min and abs.
    const [ax = 0, ay = 0, bx = 0, by = 0] = viewport.convertToViewportRectangle(rect) as number[];
    const [width, height] = [Math.abs(bx - ax), Math.abs(by - ay)];
    if (width < 1 || height < 1) return null;
    const anchor = document.createElement("a");
    anchor.className = "pdf-link";
    // Shares of the page size at scale 1 stay right at any zoom, so links follow the wrapper
    // without a new layout.
    anchor.style.left = percent(Math.min(ax, bx), viewport.width);
    anchor.style.top = percent(Math.min(ay, by), viewport.height);
    anchor.style.width = percent(width, viewport.width);
    anchor.style.height = percent(height, viewport.height);
    if (isExternal) {
      anchor.href = url;
      anchor.target = "_blank";
      anchor.rel = "noopener noreferrer";
      name(anchor, url);
      return anchor;
    }
    anchor.href = "#";
    name(anchor, "Link in this document");
    anchor.addEventListener("click", (event) => {
      event.preventDefault();
      this.events.onFollow(dest);
    });
    // The general label stays when the page is null or the lookup rejects.
    this.events.pageOf(dest).then(
      (page) => page !== null && name(anchor, `Go to page ${page}`),
      () => undefined,
    );
    return anchor;
  }
}

interface LinkAnnotation {
  subtype?: string;
  rect?: number[];
  url?: string;
  dest?: Destination;
}

function layer(className: string): HTMLElement {
  const element = document.createElement("div");
  element.className = className;
  return element;
}

function name(anchor: HTMLElement, words: string): void {
  anchor.setAttribute("aria-label", words);
  anchor.dataset.tip = words;
}

function percent(part: number, whole: number): string {
  return `${(100 * part) / whole}%`;
}
