/*
 * Shows the workspace in a browser and finds out whether a host already serves this home. A window
 * started here can be closed through the returned object; the default browser gives null, as it is
 * not ours to close. The search for a host hands out an address with the key only after that host
 * has proven that it knows the home's secret.
 */
import { spawn } from "node:child_process";
import { randomUUID } from "node:crypto";
import path from "node:path";
import open from "open";
import type { Home } from "./home";
import { proofOf, same } from "./server/guard";
import { findProgram } from "./system/programs";

const BROWSERS = [
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
  "microsoft-edge",
  "brave-browser",
];

/** Opens the workspace in a window of its own where Chromium is installed, else in the default browser. */
export async function openWindow(address: string, home: Home): Promise<{ close(): void } | null> {
  const browser = findProgram(BROWSERS);
  if (!browser) {
    await open(address).catch(() =>
      console.log("No browser could be opened. Open the address above in one."),
    );
    return null;
  }
  // Chromium refuses to start as root with its sandbox on. Where getuid does not exist, as on
  // Windows, this is false.
  const isRoot = process.getuid?.() === 0;
  const child = spawn(
    browser,
    [
      `--app=${address}`,
      `--user-data-dir=${path.dirname(home.path("window", "x"))}`,
      "--no-first-run",
      "--no-default-browser-check",
      ...(isRoot ? ["--no-sandbox"] : []),
    ],
    { stdio: "ignore" },
  );
  // A failed start arrives as an event, after the function has returned. Without a listener it
  // would be thrown and end the host.
  child.on("error", () =>
    console.log("The window could not be opened. Open the address above in a browser."),
  );
  return { close: () => child.kill() };
}

/** The address of a host that already runs on this home, or null. */
export async function findRunningHost(home: Home): Promise<string | null> {
  if (home.port === null) return null;
  const address = `http://127.0.0.1:${home.port}/`;
  // A new challenge each time, so an earlier answer cannot be used again.
  const challenge = randomUUID();
  try {
    const answer = await fetch(`${address}alive?challenge=${challenge}`, {
      signal: AbortSignal.timeout(800),
    });
    const proven = answer.ok && same(await answer.text(), proofOf(home.secret, challenge));
    return proven ? `${address}?key=${home.secret}` : null;
  } catch {
    // A refused connection and a silence of more than 800 ms both count as no running host.
    return null;
  }
}
