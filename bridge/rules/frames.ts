/** What travels over the socket between a window and the host, one JSON text a frame. */

/** Texts longer than this travel over HTTP, so that a terminal never waits for a book. */
export const LARGEST_FRAME = 200_000;

export type PageFrame =
  | { id: number; member: string; values: unknown[] }
  /** The arguments were too large and follow as an HTTP body under this name. */
  | { id: number; member: string; parcel: string }
  /** The window is being closed. */
  | { bye: true };

export type HostFrame =
  | { id: number; value: unknown }
  | { id: number; failure: string }
  /** The answer is too large and waits to be fetched under this name. */
  | { id: number; parcel: string }
  | { event: string; values: unknown[] }
  /** First on every connection: whether the host still knows this window. */
  | { known: boolean };

/** What the page learns about its host before the interface starts. */
export interface HostGreeting {
  version: string;
  /** Names of operations and listeners; those of a group as "updates.check". */
  members: string[];
  /** The path under which files are read, with its key. */
  filesPath: string;
  platform: string;
  homeFolder: string;
}
