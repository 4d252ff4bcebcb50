/** How projects are named and dated on the home. Times are Unix seconds. */

export const recencyGroups = ["Today", "This week", "This month", "Earlier"] as const;
export type RecencyGroup = (typeof recencyGroups)[number];

const DAY = 86_400;

/** The week and the month are the last 7 and 31 days, not calendar periods. */
export function recencyGroup(time: number | undefined, now = new Date()): RecencyGroup {
  if (!time) return "Earlier";
  const midnight = new Date(now).setHours(0, 0, 0, 0) / 1000;
  const elapsed = now.getTime() / 1000 - time;
  if (time >= midnight) return "Today";
  if (elapsed < 7 * DAY) return "This week";
  return elapsed < 31 * DAY ? "This month" : "Earlier";
}

export function relativeTime(time: number | undefined, now = Date.now() / 1000): string {
  if (!time) return "";
  const minutes = Math.floor(Math.max(0, now - time) / 60);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  const weeks = Math.floor(days / 7);
  const months = Math.floor(days / 30);
  if (minutes < 1) return "just now";
  if (minutes < 60) return `${minutes} min ago`;
  if (hours < 24) return `${hours} h ago`;
  if (days < 7) return `${days} d ago`;
  if (weeks < 5) return `${weeks} w ago`;
  if (months < 12) return `${months} mo ago`;
  return `${Math.max(1, Math.floor(days / 365))} y ago`;
}

export function projectTimeText(time: number | undefined): string | undefined {
  if (!time) return undefined;
  return new Date(time * 1000).toLocaleString(undefined, {
    year: "numeric",
    month: "short",
    day: "numeric",
    hour: "2-digit",
    minute: "2-digit",
  });
}

/** A path of at most `longest` characters, cut in the middle: its end tells most. */
export function shortenPath(path: string | undefined, longest = 64): string {
  const short = (path ?? "").replace(/^[A-Za-z]:[\\/]Users[\\/][^\\/]+/, "~");
  if (short.length <= longest) return short;
  const tail = Math.max(12, Math.floor((longest - 1) * 0.6));
  return `${short.slice(0, longest - 1 - tail)}…${short.slice(-tail)}`;
}

export function initialLetter(name: string): string {
  return /[\p{L}\p{N}]/u.exec(name)?.[0].toUpperCase() ?? "·";
}
