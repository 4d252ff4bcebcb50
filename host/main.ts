/*
 * Starts the host from the command line, or points to one that already runs for the same home
 * folder. The home is opened first, because both the search for a running host and the server need
 * it. After the start the process stays until a signal ends it.
 */
import { parseArgs } from "node:util";
import { sweepUploads } from "./files/uploads";
import { defaultHomeFolder, openHome } from "./home";
import { startServer } from "./server/start";
import { findRunningHost, openWindow } from "./window";

const { values } = parseArgs({
  options: {
    home: { type: "string" },
    port: { type: "string" },
    "no-open": { type: "boolean", default: false },
    help: { type: "boolean", default: false },
  },
});

if (values.help) {
  console.log("npm start -- [--home DIR] [--port N] [--no-open]");
  process.exit(0);
}

/**
 * Null means that no port was asked for. Text such as "abc" becomes NaN and "80.5" is no integer,
 * so both end with code 2.
 */
const port = values.port === undefined ? null : Number(values.port);
if (port !== null && !(Number.isInteger(port) && port >= 0 && port < 65536)) {
  console.error(`"${values.port}" is not a port. Choose a number from 1 to 65535.`);
  process.exit(2);
}

const home = await openHome(values.home ?? defaultHomeFolder());
const running = await findRunningHost(home);
if (running) {
  console.log(`Quillmar is running at ${running}`);
  if (!values["no-open"]) await openWindow(running, home);
  process.exit(0);
}

const host = await startServer(home, port).catch((error: NodeJS.ErrnoException) => {
  console.error(
    error.code === "EADDRINUSE"
      ? `Port ${port} is busy. Choose another one, or leave --port out.`
      : `Quillmar could not start: ${error.message}`,
  );
  process.exit(1);
});
home.log.write("host", `Started on port ${host.port}.`);
console.log(`Quillmar is running at ${host.address}`);
console.log("Press Ctrl+C to end it.");
// Not awaited, so that opening the window does not wait for old copies to be deleted.
void sweepUploads(home);
const window = values["no-open"] ? null : await openWindow(host.address, home);

let stopping = false;
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
  process.on(signal, () => {
    // A second signal ends the process at once, without waiting for the server.
    if (stopping) process.exit(1);
    stopping = true;
    window?.close();
    // A page's terminals and runs get a moment to end; then the host does.
    setTimeout(() => process.exit(0), 3000).unref();
    // Whichever comes first ends the process: 200 ms after the server has stopped, or three
    // seconds after the signal.
    void host.stop().then(() => setTimeout(() => process.exit(0), 200));
  });
}
// With this listener Node no longer ends the process on such an error; it is logged and the host
// goes on.
process.on("uncaughtException", (error) =>
  home.log.write("host", `Uncaught: ${error.stack ?? error.message}`),
);
process.on("unhandledRejection", (reason) => home.log.write("host", `Unhandled: ${String(reason)}`));
