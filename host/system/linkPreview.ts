import type { Outcome } from "../../bridge/outcome";
import type { LinkPreview } from "../../bridge/system";
import { normalizeWebUrl, offlineLinkPreview } from "../../bridge/rules/webLinks";
import { readHead } from "./htmlHead";
import { publicFetch, type Web } from "./publicFetch";

const LONGEST_WAIT = 10_000;
const MOST_OF_PAGE = 512 << 10;
/** Pictures are kept inside the notebook, so large ones stay where they are. */
const LARGEST_PICTURE = 400 << 10;
const LARGEST_ICON = 64 << 10;

interface Body {
  url: string;
  mediaType: string;
  bytes: Buffer;
  isWhole: boolean;
}

/** Reads the beginning of an address, at most this many bytes. */
async function read(address: string, most: number, accept: string, web?: Web): Promise<Body> {
  const limits = { accept, largest: most * 4, longest: LONGEST_WAIT };
  const { url, headers, body, close } = await publicFetch(address, limits, web);
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of body) {
    pieces.push(piece);
    size += piece.length;
    if (size > most) break;
  }
  close();
  const bytes = Buffer.concat(pieces).subarray(0, most);
  return { url, mediaType: headers["content-type"] ?? "", bytes, isWhole: size <= most };
}

interface Picture {
  /** Only of a picture that the public web really has: the page may load it from there. */
  address?: string;
  /** Only of a small one. */
  data?: string;
}

async function pictureAt(address: string | undefined, most: number, web?: Web): Promise<Picture> {
  const found = address ? await read(address, most, "image/*", web).catch(() => null) : null;
  const type = /^image\/[\w.+-]+/i.exec(found?.mediaType ?? "")?.[0];
  if (!found || !type) return {};
  return {
    address,
    data: found.isWhole ? `data:${type};base64,${found.bytes.toString("base64")}` : undefined,
  };
}

/** Looks at a page for the card of a link. Documents cause this without a click, so only the public web is asked. */
export async function linkPreview(address: string, web?: Web): Promise<Outcome<{ preview: LinkPreview }>> {
  const url = normalizeWebUrl(address);
  if (url === "") return { success: false, error: "That does not look like a web address." };
  const known = offlineLinkPreview(url);
  try {
    if (known.kind === "youtube") {
      const about = `https://www.youtube.com/oembed?format=json&url=${encodeURIComponent(known.watchUrl ?? url)}`;
      const [answer, image] = await Promise.all([
        read(about, MOST_OF_PAGE, "application/json", web),
        pictureAt(known.image, LARGEST_PICTURE, web),
      ]);
      const { title, author_name: author } = JSON.parse(answer.bytes.toString("utf8")) as VideoFacts;
      return {
        success: true,
        preview: { ...known, title: title || known.title, description: author, imageData: image.data },
      };
    }
    const page = await read(url, MOST_OF_PAGE, "text/html,*/*;q=0.5", web);
    if (!/html/i.test(page.mediaType)) return { success: true, preview: known };
    const head = readHead(textOf(page), page.url);
    const [image, icon] = await Promise.all([
      pictureAt(head.image, LARGEST_PICTURE, web),
      pictureAt(head.icon, LARGEST_ICON, web),
    ]);
    const preview: LinkPreview = {
      ...known,
      title: head.title ?? known.title,
      siteName: head.siteName ?? known.siteName,
      description: head.description,
      image: image.address,
      imageData: image.data,
      favicon: icon.address ?? known.favicon,
      faviconData: icon.data,
    };
    return { success: true, preview };
  } catch (error) {
    return { success: false, error: (error as Error).message };
  }
}

interface VideoFacts {
  title?: string;
  author_name?: string;
}

/** The page's text in the encoding that it names. */
function textOf({ bytes, mediaType }: Body): string {
  const begin = bytes.subarray(0, 2048).toString("latin1");
  const named = /charset=["']?([\w-]+)/i.exec(mediaType) ?? /<meta[^>]+charset=["']?([\w-]+)/i.exec(begin);
  try {
    return new TextDecoder(named?.[1] ?? "utf-8").decode(bytes);
  } catch {
    return bytes.toString("utf8");
  }
}
