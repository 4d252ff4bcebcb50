import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["{bridge,host,interface}/**/*.test.{ts,tsx}"],
    environment: "node",
  },
});
