import type { Outcome } from "../../bridge/outcome";
import type { LinkPreview } from "../../bridge/system";
import { normalizeWebUrl, offlineLinkPreview } from "../../bridge/rules/webLinks";
import { readHead } from "./htmlHead";
import { fetchPublic, internet, type FetchOptions, type Network, type WebAnswer } from "./publicWeb";

const LONGEST_WAIT = 10_000;
const MOST_OF_PAGE = 512 << 10;
/** Pictures are kept inside the notebook, so large ones stay where they are. */
const LARGEST_PICTURE = 400 << 10;
const LARGEST_ICON = 64 << 10;

/** Looks at a page for the card of a link. Documents cause this without a click, so only the public web is asked. */
export async function linkPreview(
  address: string,
  network: Network = internet,
): Promise<Outcome<{ preview: LinkPreview }>> {
  const url = normalizeWebUrl(address);
  if (url === "") return { success: false, error: "That does not look like a web address." };
  const signal = AbortSignal.timeout(LONGEST_WAIT);
  const get = (target: string, most: number, accept: string): Promise<WebAnswer> =>
    fetchPublic(target, { network, signal, most, accept } satisfies FetchOptions);
  const pictureOf = async (target: string | undefined, most: number): Promise<string | undefined> => {
    const answer = target ? await get(target, most, "image/*").catch(() => null) : null;
    const type = /^image\/[\w.+-]+/i.exec(answer?.mediaType ?? "")?.[0];
    return answer?.isWhole && type ? `data:${type};base64,${answer.bytes.toString("base64")}` : undefined;
  };

  const known = offlineLinkPreview(url);
  try {
    if (known.kind === "youtube") {
      const about = `https://www.youtube.com/oembed?format=json&url=${encodeURIComponent(known.watchUrl ?? url)}`;
      const [answer, imageData] = await Promise.all([
        get(about, MOST_OF_PAGE, "application/json"),
        pictureOf(known.image, LARGEST_PICTURE),
      ]);
      const { title, author_name: author } = JSON.parse(answer.bytes.toString("utf8")) as VideoFacts;
      return {
        success: true,
        preview: { ...known, title: title || known.title, description: author, imageData },
      };
    }
    const page = await get(url, MOST_OF_PAGE, "text/html,application/xhtml+xml;q=0.9,*/*;q=0.5");
    if (!/html/i.test(page.mediaType)) return { success: true, preview: known };
    const head = readHead(textOf(page), page.url);
    const [imageData, faviconData] = await Promise.all([
      pictureOf(head.image, LARGEST_PICTURE),
      pictureOf(head.icon, LARGEST_ICON),
    ]);
    const preview: LinkPreview = {
      ...known,
      title: head.title ?? known.title,
      siteName: head.siteName ?? known.siteName,
      description: head.description,
      image: head.image,
      imageData,
      favicon: head.icon ?? known.favicon,
      faviconData,
    };
    return { success: true, preview };
  } catch (error) {
    return { success: false, error: `The page could not be looked at: ${(error as Error).message}` };
  }
}

interface VideoFacts {
  title?: string;
  author_name?: string;
}

/** The page's text in the encoding that it names. */
function textOf({ bytes, mediaType }: WebAnswer): string {
  const begin = bytes.subarray(0, 2048).toString("latin1");
  const named = /charset=["']?([\w-]+)/i.exec(mediaType) ?? /<meta[^>]+charset=["']?([\w-]+)/i.exec(begin);
  try {
    return new TextDecoder(named?.[1] ?? "utf-8").decode(bytes);
  } catch {
    return bytes.toString("utf8");
  }
}
