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

export { normalizeWebUrl, offlineLinkPreview, siteHostName } from "../../../../bridge/rules/webLinks";
