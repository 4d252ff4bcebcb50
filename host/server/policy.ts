/** What the interface's own page may load and do. */
export const PAGE_POLICY = [
  "default-src 'self'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob: app-file: https:",
  "font-src 'self' data:",
  "media-src 'self' data: blob: app-file:",
  "connect-src 'self' data: blob: https: ws: wss: http://localhost:* http://127.0.0.1:*",
  "worker-src 'self' blob:",
  "frame-src 'self' app-file: http: https:",
  "object-src 'none'",
  "base-uri 'self'",
  "form-action 'none'",
].join("; ");

/** Workers decode pictures and fonts with compiled code; the page itself never may. */
export const WORKER_POLICY = "default-src 'self' data: blob:; script-src 'self' 'wasm-unsafe-eval'";

/** Pages of a project run their scripts in an origin of their own, away from the bridge and its storage. */
export const PROJECT_FILE_POLICY = "sandbox allow-scripts allow-popups allow-forms allow-modals";
