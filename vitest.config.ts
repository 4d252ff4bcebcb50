import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["{bridge,host,interface}/**/*.test.{ts,tsx}"],
    environment: "node",
    // Some tests start programs, which a busy computer keeps waiting.
    testTimeout: 30_000,
    hookTimeout: 30_000,
  },
});
