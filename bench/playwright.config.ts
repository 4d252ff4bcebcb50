import { defineConfig } from "@playwright/test";
import shared from "../playwright.config";

/** Benchmarks run alone, one after another, and are never tried again until they please. */
export default defineConfig({
  ...shared,
  testDir: ".",
  testMatch: "**/*.bench.ts",
  fullyParallel: false,
  workers: 1,
  retries: 0,
  timeout: 600_000,
  reporter: [["list", { printSteps: false }]],
});
