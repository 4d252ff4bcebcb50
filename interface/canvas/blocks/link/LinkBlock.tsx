/*
 * Shows a link block either as a field for its address or as a card that opens it. An accepted
 * address is normalized and stored with a preview made without the network, which switches the
 * block from field to card. The card draws on whatever the preview holds and falls back to the
 * site's host name and a globe. All lasting state is in the block's content; the components
 * themselves keep only the typed text and the picture that failed.
 */
import { ArrowUpRight, Globe, Play, SquarePlay } from "lucide-react";
import { useState } from "react";
import { bridge } from "../../../shared/bridge/bridge";
import { classNames, TextField } from "../../../shared/controls";
import { Spinner } from "../../../shared/status";
import type { BlockViewProps } from "../../blockView";
import { useCanvas } from "../../state/canvas";
import { normalizeWebUrl, offlineLinkPreview, siteHostName, type LinkContent } from "./webAddress";

export function LinkBlock({ block, isSelected }: BlockViewProps<LinkContent>) {
  // A block without an address has nothing to open, so it keeps showing the field even when it is
  // not being edited.
  return block.isEditing || !block.content.url ? (
    <AddressEditor block={block} isSelected={isSelected} />
  ) : (
    <LinkCard content={block.content} url={block.content.url} />
  );
}

function AddressEditor({ block, isSelected }: BlockViewProps<LinkContent>) {
  const { objects } = useCanvas();
  const { url = "", hint, urlError } = block.content;
  // The stored address only starts the field off; a change to it from elsewhere does not replace
  // what is being typed.
  const [typed, setTyped] = useState(url);
  // The hint changes the label, icon and placeholder here. Whether the card shows a video depends
  // on the preview's kind.
  const isVideo = hint === "youtube";
  const accept = (): void => {
    const address = normalizeWebUrl(typed);
    if (address === "") {
      // Only the error is written, so an earlier address stays in the content and the typed text
      // stays in the field.
      objects.patchContent(block.id, { urlError: "That does not look like a web address." });
      return;
    }
    const preview = offlineLinkPreview(address);
    // Clears the old error along with the new address. With previewFetched false, the card shows a
    // spinner in place of its arrow until the flag is set.
    objects.patchContent(block.id, { url: address, urlError: "", preview, previewFetched: false }, true);
  };
  return (
    <div data-export-ignore className="flex flex-col gap-1.5">
      <div className="flex items-center gap-1.5 text-secondary font-medium text-soft">
        {isVideo ? <SquarePlay size={14} aria-hidden /> : <Globe size={14} aria-hidden />}
        {isVideo ? "YouTube link" : "Web link"}
      </div>
      <TextField
        label="Address"
        hideLabel
        autoFocus={isSelected}
        value={typed}
        placeholder={isVideo ? "https://youtu.be/…" : "https://arxiv.org/abs/…"}
        error={urlError}
        hint="Paste a URL and press Enter. YouTube links get a video card."
        onChange={(event) => setTyped(event.target.value)}
        onKeyDown={(event) => {
          if (event.key === "Enter") accept();
        }}
        onBlur={() => {
          // Leaving the field accepts what was typed, but a blank field is left without a
          // complaint.
          if (typed.trim() !== "") accept();
        }}
      />
    </div>
  );
}

function openWebLink(url: string): void {
  // Normalized again although the editor has done so, because content can also reach a block by
  // pasting, without passing through the editor. An address that does not pass opens nothing.
  const address = normalizeWebUrl(url);
  if (address === "") return;
  const { openExternal } = bridge();
  // Without a bridge that opens addresses, a new browser tab does it, and noopener keeps that page
  // from reaching this window.
  if (openExternal) void openExternal(address);
  else window.open(address, "_blank", "noopener,noreferrer");
}

function LinkCard({ content, url }: { content: LinkContent; url: string }) {
  const { preview, previewFetched } = content;
  const isVideo = preview?.kind === "youtube";
  const site = siteHostName(url);
  // Embedded image data goes before an address, and an empty string counts as missing, which ??
  // would not do.
  const picture = preview?.imageData || preview?.image;
  return (
    <button
      type="button"
      data-writable
      data-tip={`Open ${url}`}
      onClick={() => openWebLink(url)}
      className="group flex w-full flex-col overflow-hidden rounded-lg border border-hairline bg-page text-left hover:border-edge"
    >
      {picture && (
        <span className={classNames("relative block w-full", isVideo && "h-32 bg-desk")}>
          <HidingImage source={picture} className="h-32 w-full object-cover" />
          {isVideo && (
            <span className="absolute inset-0 m-auto flex size-10 items-center justify-center rounded-full bg-red-600 text-white">
              <Play size={18} fill="currentColor" aria-hidden />
            </span>
          )}
        </span>
      )}
      <span className="flex w-full flex-col gap-1 p-3">
        <span className="line-clamp-2 font-semibold">{preview?.title || site}</span>
        {preview?.description && (
          <span className="line-clamp-2 text-secondary text-soft">{preview.description}</span>
        )}
        <span className="flex items-center gap-1.5 text-secondary text-faint">
          <SiteIcon isVideo={isVideo} source={preview?.faviconData || preview?.favicon} />
          <span className="min-w-0 flex-1 truncate">{preview?.siteName || site}</span>
          {previewFetched ? (
            <ArrowUpRight size={14} aria-hidden className="opacity-0 group-hover:opacity-100" />
          ) : (
            <Spinner />
          )}
        </span>
      </span>
    </button>
  );
}

function SiteIcon({ isVideo, source }: { isVideo: boolean; source?: string }) {
  // A video has a fixed icon, so its favicon is not loaded even if the preview names one.
  if (isVideo) return <SquarePlay size={14} aria-hidden className="text-red-600" />;
  return source ? <HidingImage source={source} className="size-3.5" /> : <Globe size={14} aria-hidden />;
}

/** A picture of the web that leaves its place when it does not load. */
function HidingImage({ source, className }: { source: string; className: string }) {
  // Remembers which source failed and not merely that one did, so a new source, such as one from a
  // later preview, gets its own try.
  const [failed, setFailed] = useState("");
  if (failed === source) return null;
  return (
    <img src={source} alt="" draggable={false} className={className} onError={() => setFailed(source)} />
  );
}
