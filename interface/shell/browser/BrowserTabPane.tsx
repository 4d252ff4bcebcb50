/*
 * Shows a web page or an HTML page of the project under a toolbar with history buttons and an
 * address field. `useWebFrame` does the navigation; the buttons call its methods, and the address,
 * title and icon that it reports go on to the tab through `onUpdateTab`. A page of the project is
 * also loaded again when its file changes.
 */
import { ArrowLeft, ArrowRight, ExternalLink, House, RotateCw, type LucideProps } from "lucide-react";
import { useEffect, useRef, useState, type KeyboardEvent } from "react";
import { filePathOf, isFileAddress } from "../../../bridge/rules/fileAddress";
import { bridge } from "../../shared/bridge/bridge";
import { Button, fieldLook, IconButton } from "../../shared/controls";
import { isWorkingFile, onFileChanged } from "../../shared/files/fileChanges";
import { notice } from "../../shared/notices";
import { toBrowserUrl } from "./addresses";
import { useWebFrame } from "./useWebFrame";
import { WebFrameView } from "./WebFrameView";

export interface BrowserTabPaneProps {
  id: string;
  url: string;
  onUpdateTab(id: string, fields: { url?: string; title?: string; favicon?: string }): void;
}

/** A web page, or an HTML page of the project, as a tab. */
export default function BrowserTabPane({ id, url, onUpdateTab }: BrowserTabPaneProps) {
  // The tab's address follows the pane, so only the first one says where to begin.
  const [home] = useState(url);
  const frame = useWebFrame(home, {
    onVisit(address) {
      // Addresses of project files are not passed on, so the tab's `url` stays as it was. After a
      // redirect the tab gets the address where it ended.
      if (!isFileAddress(address) && address !== url) onUpdateTab(id, { url: address });
    },
    onTitle(title) {
      // A blank title is ignored, so the tab keeps the name it has.
      if (title.trim() !== "") onUpdateTab(id, { title: title.trim() });
    },
    // Also passes on undefined, which comes at the start of a move to a web address and takes away
    // the icon of the page before.
    onFavicon: (favicon) => onUpdateTab(id, { favicon }),
  });
  // `frame` is a new object on each render, while the file listener below is set up once per file.
  // Through this ref it finds the present `wandered` and `reload`.
  const latest = useRef(frame);
  useEffect(() => {
    latest.current = frame;
  });

  const file = isFileAddress(frame.address) ? filePathOf(frame.address) : null;
  useEffect(() => {
    if (file === null || isWorkingFile(file)) return;
    return onFileChanged(file, () => {
      // After a link was followed inside the frame, `address` is no longer what the user sees, and
      // a reload would throw them back to that earlier page.
      if (!latest.current.wandered) latest.current.reload();
    });
  }, [file]);

  // Opens the last known address, which is not the page on view once the frame has wandered.
  // Without the bridge's `openExternal` a plain browser window does it.
  async function openOutside(): Promise<void> {
    const openExternal = bridge().openExternal;
    if (!openExternal) {
      window.open(frame.address, "_blank", "noopener,noreferrer");
      return;
    }
    const answer = await openExternal(frame.address);
    if (!answer.success) notice(answer.error);
  }

  return (
    <section aria-label="Browser" className="flex h-full min-h-0 flex-col bg-page">
      <div className="flex h-10 shrink-0 items-center gap-1 border-b border-hairline bg-paper px-2">
        <IconButton icon={ArrowLeft} label="Back" disabled={!frame.canGoBack} onClick={frame.back} />
        <IconButton
          icon={ArrowRight}
          label="Forward"
          disabled={!frame.canGoForward}
          onClick={frame.forward}
        />
        <IconButton icon={frame.isLoading ? TurningArrow : RotateCw} label="Reload" onClick={frame.reload} />
        <IconButton icon={House} label="Home" onClick={() => frame.open(home)} />
        <AddressField
          key={frame.address}
          address={frame.address}
          isLoading={frame.isLoading}
          onOpen={frame.open}
        />
        <IconButton icon={ExternalLink} label="Open in default browser" onClick={() => void openOutside()} />
      </div>
      <div className="min-h-0 flex-1">
        <WebFrameView
          frame={frame}
          title="Web page"
          problemActions={
            <>
              <Button onClick={frame.reload}>Try again</Button>
              <Button onClick={() => void openOutside()}>Open in default browser</Button>
            </>
          }
        />
      </div>
    </section>
  );
}

/**
 * Declared outside the pane so that its identity lasts between renders; otherwise the icon would
 * be mounted anew and its turning would start over. The class stands after the spread and so
 * replaces one given in `props`.
 */
function TurningArrow(props: LucideProps) {
  return <RotateCw {...props} className="animate-spin" />;
}

/**
 * The pane gives this field the address as its key, so a new address mounts a new field and drops
 * what was typed. That is why `text` needs no effect to follow `address`.
 */
function AddressField({
  address,
  isLoading,
  onOpen,
}: {
  address: string;
  isLoading: boolean;
  onOpen(address: string): void;
}) {
  const [text, setText] = useState(address);
  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    if (event.key === "Escape") setText(address);
    // Blank text is stopped here, since `toBrowserUrl` would turn it into the start page.
    if (event.key === "Enter" && text.trim() !== "") onOpen(toBrowserUrl(text));
  }
  return (
    <div className="relative mx-1 flex min-w-0 flex-1 items-center">
      <input
        type="text"
        aria-label="Address"
        placeholder="Enter URL or search Google..."
        spellCheck={false}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onFocus={(event) => event.target.select()}
        onKeyDown={onKeyDown}
        className={`${fieldLook} h-7 pr-6`}
      />
      {isLoading && (
        <span
          role="status"
          aria-label="Loading"
          className="absolute right-2.5 size-1.5 animate-pulse rounded-full bg-teal-600"
        />
      )}
    </div>
  );
}
