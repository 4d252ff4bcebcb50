import type { LinkPreview } from "../system";

/** The address in its canonical form, or "" for what is no web address. */
export function normalizeWebUrl(text: string): string {
  const typed = text.trim();
  if (typed === "") return "";
  try {
    const url = new URL(/^https?:\/\//i.test(typed) ? typed : `https://${typed}`);
    return url.hostname.includes(".") ? url.href : "";
  } catch {
    return "";
  }
}

/** The host name without "www."; a text that is no address stays as it is. */
export function siteHostName(url: string): string {
  try {
    return new URL(url).hostname.replace(/^www\./i, "");
  } catch {
    return url;
  }
}

const VIDEO_ID = /^[\w-]{11}$/;

/** The id in an address of the video site, or null. */
export function youtubeVideoId(address: string): string | null {
  if (!URL.canParse(address)) return null;
  const url = new URL(address);
  const host = siteHostName(address).toLowerCase();
  const [first = "", second = ""] = url.pathname.split("/").filter(Boolean);
  const isId = (text: string | null): text is string => text !== null && VIDEO_ID.test(text);
  if (host === "youtu.be") return isId(first) ? first : null;
  if (!/(^|\.)youtube(-nocookie)?\.com$/.test(host)) return null;
  const asked = url.searchParams.get("v");
  if (isId(asked)) return asked;
  return ["embed", "shorts", "live", "v"].includes(first) && isId(second) ? second : null;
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
