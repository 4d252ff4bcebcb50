/*
 * Runs the journeys in Chromium, on CI with four workers and one retry, elsewhere without retries.
 * An expectation waits up to 10 seconds unless it sets its own limit, and a whole test has 60.
 */
import { defineConfig } from "@playwright/test";
import { chromiumPath } from "./journeys/support/chromium";

export default defineConfig({
  testDir: "journeys",
  testMatch: "**/*.journey.ts",
  fullyParallel: true,
  workers: process.env.CI ? 4 : undefined,
  retries: process.env.CI ? 1 : 0,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: [["list"]],
  use: {
    viewport: { width: 1440, height: 900 },
    launchOptions: {
      executablePath: chromiumPath(),
      args: [
        "--disable-background-networking",
        "--disable-component-update",
        "--disable-sync",
        "--no-first-run",
      ],
    },
    permissions: ["clipboard-read", "clipboard-write"],
    trace: "off",
    screenshot: "only-on-failure",
  },
});
