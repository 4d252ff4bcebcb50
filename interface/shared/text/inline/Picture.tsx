/*
 * Shows a picture or film that a text names. `Picture` turns http and https addresses into a link
 * to click; for the others `shownAddresses` lists the places to look, and `LocalPicture` goes to
 * the next one whenever loading fails. When none is left, a chip with the name stands there
 * instead.
 */
import { createContext, use, useState } from "react";
import { filePathOf, isFileAddress, oldFilePathOf } from "../../../../bridge/rules/fileAddress";
import { joinPath } from "../../../../bridge/rules/paths";
import { bridge } from "../../bridge/bridge";

/**
 * An alt text equal to this counts as no name, so no caption appears; it also stands in wherever a
 * name is missing.
 */
const UNNAMED = "Extracted Figure";
const FILM = /\.(mp4|webm|mov)$/i;
const CHIP =
  "inline-flex max-w-full items-center gap-1.5 rounded-md border border-hairline bg-paper px-2 py-0.5 text-secondary text-soft";

/** Where pictures lie that a text names without their whole path. */
export const PictureFolder = createContext("");

/** A picture or film of the text. What lies on the web stays there until the user opens it. */
export function Picture({ source, alt }: { source: string; alt: string }) {
  const folder = use(PictureFolder);
  const name = alt.trim() === UNNAMED ? "" : alt.trim();
  if (/^https?:\/\//i.test(source)) return <WebPictureChip address={source} name={name} />;
  // Keyed by the source, so that a new picture begins at its first address and not where the one
  // before gave up.
  return (
    <LocalPicture
      key={source}
      addresses={shownAddresses(source, folder)}
      isFilm={FILM.test(source)}
      name={name}
    />
  );
}

/** Where a local picture may be: older texts name files without encoding them. */
function shownAddresses(source: string, folder: string): string[] {
  if (/^data:/i.test(source)) return [source];
  // File addresses, drive paths such as `C:\a.png` and paths that begin with either slash are
  // whole. Others, such as `figs/a.png`, are joined to the folder, or to the root when no folder
  // is provided.
  const isWhole = isFileAddress(source) || /^([A-Za-z]:)?[\\/]/.test(source);
  const whole = isWhole ? source.replaceAll("\\", "/") : joinPath(folder || "/", source);
  // The set leaves one address when both readings of the path agree. Without `getFileUrl` the
  // entry is empty, which `LocalPicture` treats like the end of the list.
  return [...new Set([filePathOf(whole), oldFilePathOf(whole)])].map(
    (path) => bridge().getFileUrl?.(path) ?? "",
  );
}

function LocalPicture({ addresses, isFilm, name }: { addresses: string[]; isFilm: boolean; name: string }) {
  // Counts the addresses that failed. With two of them, the second error makes `address` undefined
  // and brings up the chip.
  const [tried, setTried] = useState(0);
  const address = addresses[tried];
  const tryNext = (): void => setTried(tried + 1);
  if (!address) return <span className={CHIP}>📊 {name || UNNAMED}</span>;
  const look = "mx-auto block h-auto max-w-full rounded-md";
  return (
    <span className="my-2 block">
      {isFilm ? (
        <video src={address} controls onError={tryNext} className={look} />
      ) : (
        <img src={address} alt={name || UNNAMED} onError={tryNext} className={look} />
      )}
      {name && <span className="mt-1 block text-center text-secondary text-faint">{name}</span>}
    </span>
  );
}

function WebPictureChip({ address, name }: { address: string; name: string }) {
  // `new URL` throws on an address that does not parse, so `canParse` is asked first.
  const host = URL.canParse(address) ? new URL(address).hostname || "the web" : "the web";
  const kind = FILM.test(address) ? "Film" : "Image";
  return (
    <a
      href={address}
      className={`${CHIP} hover:border-edge hover:text-ink`}
      data-tip="Not loaded automatically. Click to open."
    >
      🖼{" "}
      <span className="truncate">
        {name ? `${name} (${kind.toLowerCase()} on ${host})` : `${kind} on ${host}`}
      </span>
    </a>
  );
}
