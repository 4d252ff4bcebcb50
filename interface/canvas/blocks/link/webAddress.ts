import type { LinkPreview } from "../../../../bridge/system";

/** What a link block holds. */
export type LinkContent = {
  /** Empty until an address was accepted. */
  url?: string;
  hint?: "youtube" | "web";
  urlError?: string;
  preview?: LinkPreview;
  /** A richer preview was asked for, whatever the answer. */
  previewFetched?: boolean;
};

/** A typed address in full, or "" when it is none. */
export function normalizeWebUrl(text: string): string {
  const typed = text.trim();
  const address = /^https?:\/\//i.test(typed) ? typed : `https://${typed}`;
  if (typed === "" || !URL.canParse(address)) return "";
  const url = new URL(address);
  return url.hostname.includes(".") ? url.href : "";
}

export function siteHostName(url: string): string {
  return URL.canParse(url) ? new URL(url).hostname.replace(/^www\./, "") : url;
}

const VIDEO_ID = /^[\w-]{11}$/;
const VIDEO_PATHS = new Set(["embed", "shorts", "live", "v"]);

/** The video that an address of the video site leads to, or null. */
export function youtubeVideoId(url: string): string | null {
  if (!URL.canParse(url)) return null;
  const { hostname, pathname, searchParams } = new URL(url);
  const host = hostname.toLowerCase().replace(/^www\./, "");
  const [first = "", second = ""] = pathname.split("/").slice(1);
  const asId = (text: string | null): string | null => (text && VIDEO_ID.test(text) ? text : null);
  if (host === "youtu.be") return asId(first);
  if (!/(?:^|\.)youtube(?:-nocookie)?\.com$/.test(host)) return null;
  return asId(searchParams.get("v")) ?? (VIDEO_PATHS.has(first) ? asId(second) : null);
}

/** What a link's card shows before, or without, a look at the page. */
export function offlineLinkPreview(address: string): LinkPreview {
  const url = normalizeWebUrl(address) || address;
  const videoId = youtubeVideoId(url);
  if (videoId) {
    return {
      url,
      kind: "youtube",
      videoId,
      watchUrl: `https://www.youtube.com/watch?v=${videoId}`,
      title: "YouTube video",
      siteName: "YouTube",
      image: `https://i.ytimg.com/vi/${videoId}/hqdefault.jpg`,
    };
  }
  const host = siteHostName(url);
  return {
    url,
    kind: "web",
    title: host,
    siteName: host,
    favicon: `https://www.google.com/s2/favicons?sz=64&domain=${encodeURIComponent(host)}`,
  };
}
