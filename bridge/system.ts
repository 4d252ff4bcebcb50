import type { Outcome, Remover } from "./outcome";

export interface RendererErrorReport {
  kind: string;
  message: string;
  stack?: string;
  source?: string;
}

export interface Diagnostics {
  version: string;
  buildHash: string;
  packaged: boolean;
  node: string;
  browser: string;
  platform: string;
  logPath: string;
  crashDumps: string;
  userData: string;
}

export interface LinkPreview {
  url: string;
  kind: "youtube" | "web";
  videoId?: string;
  watchUrl?: string;
  title?: string;
  siteName?: string;
  description?: string;
  image?: string;
  /** Data URLs; preferred over the addresses. */
  imageData?: string;
  favicon?: string;
  faviconData?: string;
}

/** What a page says of itself before it is put into a frame. */
export interface WebPageCheck {
  /** Where redirects ended. */
  url: string;
  /** False when a frame would stay empty: the site refuses it, or the address is no page. */
  framable: boolean;
  /** False for what a browser would save or hand to a viewer, such as a PDF. */
  isPage: boolean;
  title?: string;
  favicon?: string;
}

export interface SystemBridge {
  reportRendererError(report: RendererErrorReport): Promise<void>;
  diagnostics(): Promise<Diagnostics>;
  openLogFolder(): Promise<Outcome>;
  copyToClipboard(text: string): Promise<boolean>;
  copyPdfToClipboard(
    request: { filePath: string } | { dataUrl: string; title: string },
  ): Promise<Outcome<{ fileName: string; note: string; modifiedAt: number; missing: boolean }>>;
  /** Accepts http, https and mailto addresses, and "app-file:" pages. */
  openExternal(url: string): Promise<Outcome>;
  linkPreview(url: string): Promise<Outcome<{ preview: LinkPreview }>>;
  /** `userAgent` is the window's own, so that the site answers as it will to the frame. */
  checkWebPage(url: string, userAgent: string): Promise<Outcome<WebPageCheck>>;
  browserRegisterWebview(contentsId: string, tab: { tabId: string; title: string; url: string }): void;
  browserUnregisterWebview(tabId: string): void;
  onBrowserOpenInTab(callback: (request: { url: string }) => void): Remover;
}

export interface UpdateState {
  status: "idle" | "checking" | "available" | "downloading" | "ready" | "error";
  version: string | null;
  percent: number;
  error: string | null;
  currentVersion: string;
}

export interface UpdatesBridge {
  getState(): Promise<UpdateState>;
  onState(callback: (state: UpdateState) => void): Remover;
  check(): Promise<{ ok: boolean; reason?: string }>;
  download(): Promise<void>;
  install(): Promise<void>;
}
