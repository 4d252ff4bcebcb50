import type { HostGreeting } from "../../bridge/rules/frames";
import "../theme.css";
import { createBridge } from "./bridge";
import { Connection } from "./connection";
import { showAway } from "./away";

/** Connects to the host first: the interface finds `desktopBridge` in place when its main module runs. */
async function boot(): Promise<void> {
  const answer = await fetch("/bridge/greeting");
  if (!answer.ok) throw new Error(await answer.text());
  const greeting = (await answer.json()) as HostGreeting;
  globalThis.desktopBridge = createBridge(greeting, new Connection(showAway));
  await import("../shell/main");
}

boot().catch((error: unknown) => {
  const root = document.getElementById("root");
  if (root) root.textContent = error instanceof Error ? error.message : String(error);
});
