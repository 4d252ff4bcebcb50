/*
 * Answers one HTTP request for a file on disk. A single `stat` supplies the size and modification
 * time, from which come the validator tag, the range check and the announced length, so these
 * agree with each other. The answer takes the first path that fits: no such file, unchanged, range
 * outside the file, headers alone, or a stream of the bytes. Only the first leaves the response
 * untouched; after true the caller must write nothing more.
 */
import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import path from "node:path";
import { pipeline } from "node:stream/promises";

const TYPES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".htm": "text/html; charset=utf-8",
  ".xhtml": "application/xhtml+xml",
  ".js": "text/javascript; charset=utf-8",
  ".mjs": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json",
  ".map": "application/json",
  ".txt": "text/plain; charset=utf-8",
  ".md": "text/plain; charset=utf-8",
  ".csv": "text/plain; charset=utf-8",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".jpeg": "image/jpeg",
  ".gif": "image/gif",
  ".webp": "image/webp",
  ".avif": "image/avif",
  ".bmp": "image/bmp",
  ".ico": "image/x-icon",
  ".pdf": "application/pdf",
  ".wasm": "application/wasm",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
  ".ttf": "font/ttf",
  ".mp3": "audio/mpeg",
  ".wav": "audio/wav",
  ".ogg": "audio/ogg",
  ".flac": "audio/flac",
  ".m4a": "audio/mp4",
  ".mp4": "video/mp4",
  ".webm": "video/webm",
  ".mov": "video/quicktime",
};

export function mediaType(file: string): string {
  return TYPES[path.extname(file).toLowerCase()] ?? "application/octet-stream";
}

/** Sends a file or the asked range of it. Answers false when there is no such file. */
export async function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  file: string,
  headers: Record<string, string>,
): Promise<boolean> {
  const about = await stat(file).catch(() => null);
  if (!about?.isFile()) return false;
  const tag = `"${about.size.toString(36)}-${about.mtimeMs.toString(36)}"`;
  // The caller's headers are spread last, so they can replace a default such as the content type.
  const common = {
    "Content-Type": mediaType(file),
    "X-Content-Type-Options": "nosniff",
    "Accept-Ranges": "bytes",
    ETag: tag,
    "Last-Modified": about.mtime.toUTCString(),
    ...headers,
  };
  if (request.headers["if-none-match"] === tag) {
    response.writeHead(304, common).end();
    return true;
  }
  const range = readRange(request.headers.range, about.size);
  if (range === "outside") {
    response.writeHead(416, { ...common, "Content-Range": `bytes */${about.size}` }).end();
    return true;
  }
  // An empty file gives end -1, so Content-Length comes out as -1 - 0 + 1 = 0.
  const { start, end } = range ?? { start: 0, end: about.size - 1 };
  response.writeHead(range ? 206 : 200, {
    ...common,
    "Content-Length": String(end - start + 1),
    ...(range ? { "Content-Range": `bytes ${start}-${end}/${about.size}` } : {}),
  });
  if (request.method === "HEAD" || about.size === 0) {
    response.end();
    return true;
  }
  // The status has gone out by now, so a failed read can only be shown by breaking the connection.
  await pipeline(createReadStream(file, { start, end, highWaterMark: 1 << 20 }), response).catch(() => {
    response.destroy();
  });
  return true;
}

/**
 * Null means that the header is absent or of another form, and the whole file is sent. With size
 * 10, `bytes=-3` gives 7 to 9, `bytes=5-99` is cut to 5 to 9, and `bytes=20-` is outside.
 */
function readRange(
  header: string | undefined,
  size: number,
): { start: number; end: number } | "outside" | null {
  const match = /^bytes=(\d*)-(\d*)$/.exec(header ?? "");
  if (!match || (match[1] === "" && match[2] === "")) return null;
  const last = size - 1;
  const start = match[1] === "" ? Math.max(0, size - Number(match[2])) : Number(match[1]);
  const end = match[1] === "" || match[2] === "" ? last : Math.min(last, Number(match[2]));
  return start > last || start > end ? "outside" : { start, end };
}
